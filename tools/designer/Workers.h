#pragma once

#include <cstring>
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

namespace Corvane {

/// The bytes that a job comes to; jobs are counted from 1.
using JobWork = std::function<std::string(int job)>;

/// Shares the jobs out among processes, one for each core. Their results follow each other in any order.
/// Errors that the game logs meanwhile are printed once each.
std::string WorkOnAllCores(int jobs, const JobWork& work);

/// The same for jobs that come to plain records.
template <class Record>
std::vector<Record> RecordsOfAllCores(int jobs, const std::function<std::vector<Record>(int job)>& work)
{
    static_assert(std::is_trivially_copyable_v<Record>);
    const std::string bytes = WorkOnAllCores(jobs, [&work](int job) {
        const std::vector<Record> records = work(job);
        return std::string(reinterpret_cast<const char*>(records.data()), records.size() * sizeof(Record));
    });
    std::vector<Record> records(bytes.size() / sizeof(Record));
    std::memcpy(records.data(), bytes.data(), bytes.size());
    return records;
}

} // namespace Corvane

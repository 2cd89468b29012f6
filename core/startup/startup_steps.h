#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// The steps of the start-up. Their order and stages are fixed here; each module fills in its own, the app runs them.
class StartupSteps {
  public:
    /// The value is not looked at: a step that must succeed tries again by itself and reports when it is done.
    using Report = std::function<void(bool)>;
    using Step = std::function<void(Report report)>;

    static StartupSteps& instance();

    /// Several modules may have a part in one step: they run in the order given, and it is done when all have reported.
    /// Throws when the table has no such step.
    void fill(const std::string& name, Step step);
    /// For steps that only start something: runs the action and reports.
    void fill(const std::string& name, std::function<void()> action);

    /// Forgets what was filled in, for tests that start up anew.
    void clear() { steps_.clear(); }

    static constexpr int stageCount = 7;
    /// The names of a stage's steps in the order in which they start.
    static std::span<const std::string_view> stage(int number);

    /// Runs a step, which reports once whatever it does. One that throws before is run again after 2 seconds; one that
    /// nobody filled in reports at once.
    void run(std::string_view name, Report report) const;

  private:
    std::map<std::string, std::vector<Step>, std::less<>> steps_;
};

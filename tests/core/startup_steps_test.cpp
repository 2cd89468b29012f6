/*
 * Checks the sizes of the startup stages and how StartupSteps runs a named step: one report per
 * run, and another try after an exception.
 */
#include "core/startup/startup_steps.h"

#include <gtest/gtest.h>

#include "core/hub/frame_hub.h"
#include "engine/scene/world.h"

using nyFramework::ny_update;

namespace {

TEST(StartupSteps, HasAllStages) {
    const std::vector<std::size_t> sizes{4, 2, 2, 5, 19, 7, 3};
    for (int i = 0; i < StartupSteps::stageCount; i++)
        EXPECT_EQ(StartupSteps::stage(i).size(), sizes[static_cast<std::size_t>(i)]) << i;
}

TEST(StartupSteps, EachStepReportsOnce) {
    engine::World::reset();
    ny_update::make();
    StartupSteps steps;
    int reports = 0, tries = 0;
    const auto count = [&](bool) { reports++; };

    steps.run("SignIn", count);
    EXPECT_EQ(reports, 1) << "nobody filled it in";

    // The second report and the exception come after the first report, so they neither count nor
    // cause another try.
    steps.fill("SignIn", [](const StartupSteps::Report& report) {
        report(true);
        report(true);
        throw std::runtime_error("too late to matter");
    });
    steps.run("SignIn", count);
    ny_update::Step(3);
    EXPECT_EQ(reports, 2);

    // Without a Report parameter, returning normally is the report. Tries lie about 2 seconds
    // apart: none by 1.9, the second by 2.1, the third 2 seconds later.
    steps.fill("PartInit", [&] {
        if (++tries < 3) throw std::runtime_error("not yet");
    });
    steps.run("PartInit", count);
    ny_update::Step(1.9f);
    EXPECT_EQ(tries, 1);
    ny_update::Step(0.2f);
    EXPECT_EQ(tries, 2);
    EXPECT_EQ(reports, 2);
    ny_update::Step(2);
    EXPECT_EQ(reports, 3);

    EXPECT_THROW(steps.fill("Signin", [] {}), std::invalid_argument);
    engine::World::reset();
}

}  // namespace

// These tests don't depend on the game, so they run in parallel with the game's tests and with each other.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.Collections)]

// Nothing here knows the game, so its tests run side by side with the game's and with each other.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.Collections)]

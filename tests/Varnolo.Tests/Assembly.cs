// The game has process-wide singletons and only one running stage, so its tests can't run in parallel.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

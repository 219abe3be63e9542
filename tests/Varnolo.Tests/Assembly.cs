// The game has process-wide singletons and one running stage: its tests take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

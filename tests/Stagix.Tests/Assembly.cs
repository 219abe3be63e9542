// There is one running stage in a process: tests take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

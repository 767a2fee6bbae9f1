using Xunit;

// The product draws and lays out on one thread and shares its paints there, so tests take turns too.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

using Xunit;

// The application lays out and draws on one thread, with paints that are shared there. So tests run one after the other.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

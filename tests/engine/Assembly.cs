using Xunit.Sdk;
using Xunit.v3;

// There is one world: tests take turns in it.
[assembly: Parallelization(Mode = ParallelMode.None)]

using Xunit.Sdk;
using Xunit.v3;

// Also those of one class: each test has a game of its own.
[assembly: Parallelization(Mode = ParallelMode.All)]

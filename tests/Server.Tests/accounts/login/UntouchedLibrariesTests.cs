/*
 * Loads the server assembly a second time into a context of its own, which notes each library that
 * is asked for, and then checks the notes. The types in that context are not those the test was
 * compiled with, so the tests reach them by name through reflection.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.Loader;
using Server;
using Xunit;

/// <summary>
/// Libraries that few players need must stay on the disk until then: each one that is loaded makes every start of the
/// game slower.
/// </summary>
public sealed class UntouchedLibrariesTests
{
    /// <summary>Each start looks through all classes of the server for its functions.</summary>
    [Fact]
    public void Looking_for_functions_loads_nothing_of_the_login()
    {
        var fresh = new FreshContext();
        Assembly server = fresh.LoadFromAssemblyPath(typeof(GameServer).Assembly.Location);
        object found = server
            .GetType(typeof(Function).FullName)
            .GetMethod(nameof(Function.In))
            .Invoke(null, [new[] { server }]);
        Assert.NotEmpty((IEnumerable)found);
        Assert.DoesNotContain(fresh.Asked, static name =>
            name.Contains("OpenIddict", StringComparison.Ordinal)
            || name.Contains("IdentityModel", StringComparison.Ordinal)
        );
    }

    [Fact]
    public async Task A_server_for_one_player_loads_nothing_of_what_several_hosts_need()
    {
        var fresh = new FreshContext();
        Assembly server = fresh.LoadFromAssemblyPath(typeof(GameServer).Assembly.Location);
        var starting = (Task)
            server
                .GetType(typeof(GameServer).FullName)
                .GetMethod(nameof(GameServer.Start))
                .Invoke(null, [Activator.CreateInstance(server.GetType(typeof(ServerSettings).FullName)), null]);
        await starting;
        object started = starting.GetType().GetProperty("Result").GetValue(starting);
        // The cast works because this interface comes from the runtime library, which both
        // contexts share.
        await using var end = (IAsyncDisposable)started;
        using var http = new HttpClient
        {
            BaseAddress = (Uri)started.GetType().GetProperty(nameof(GameServer.Address)).GetValue(started),
        };
        await TestPlayer.SignIn(http);
        // Proves that the notes do catch a database library, so that the absence of the other one
        // means something.
        Assert.Contains("Microsoft.Data.Sqlite", fresh.Asked);
        Assert.DoesNotContain("Npgsql", fresh.Asked);
    }

    sealed class FreshContext() : AssemblyLoadContext("fresh")
    {
        public List<string> Asked { get; } = [];

        protected override Assembly? Load(AssemblyName name)
        {
            // Returning null leaves the loading to the default context. What such a library needs
            // in turn is resolved there and is not noted here.
            Asked.Add(name.Name ?? "");
            return null;
        }
    }
}

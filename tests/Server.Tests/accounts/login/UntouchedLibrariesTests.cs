using System.Collections;
using System.Reflection;
using System.Runtime.Loader;
using Server;
using Xunit;

/// <summary>
/// Each start looks through all classes of the server for its functions. Libraries that only a login needs must stay on
/// the disk then.
/// </summary>
public sealed class UntouchedLibrariesTests
{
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

    sealed class FreshContext() : AssemblyLoadContext("fresh")
    {
        public List<string> Asked { get; } = [];

        protected override Assembly? Load(AssemblyName name)
        {
            Asked.Add(name.Name ?? "");
            return null;
        }
    }
}

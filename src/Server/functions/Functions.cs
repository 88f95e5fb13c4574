using System.Collections.Concurrent;
using System.Reflection;

namespace Server;

/// <summary>All that can be asked for. Names are exact, and each is made ready when it is first asked for.</summary>
sealed class Functions
{
    readonly Dictionary<string, MethodInfo> _methods = new(StringComparer.Ordinal);
    readonly ConcurrentDictionary<string, Function> _ready = new(StringComparer.Ordinal);

    public Functions(IEnumerable<Assembly> assemblies)
    {
        foreach (Type type in assemblies.SelectMany(assembly => assembly.GetTypes()))
            foreach (MethodInfo method in type.GetMethods(BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (method.GetCustomAttribute<FunctionAttribute>() is { } function && !_methods.TryAdd(function.Name, method))
                    throw new InvalidOperationException($"There are two functions {function.Name}.");
    }

    public IEnumerable<Function> All => _methods.Keys.Select(Find);

    /// <exception cref="RefusedException">There is none of that name.</exception>
    public Function Find(string name) =>
        _methods.TryGetValue(name, out MethodInfo? method) ? _ready.GetOrAdd(name, static (name, method) => new Function(name, method), method) : throw new RefusedException("NOT_FOUND", "There is no such function.");
}

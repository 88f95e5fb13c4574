using System.CodeDom.Compiler;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.Json;
using Xunit;

/// <summary>
/// Eight games play side by side and a restart throws the old one away: that works only while they share nothing that
/// changes.
/// </summary>
public sealed class StaticFieldTests
{
    static readonly IReadOnlyList<string> _known =
    [
        "Engine.Game._running", // Leads each thread to its own game.
        "Engine.FittedText._plain", // Can be filled like all content, but is only read.
        "Grid._noCovers", // An empty list of what could change.
    ];

    [Fact]
    public void Nothing_static_ever_changes()
    {
        string[] found =
        [
            .. ReadOwnAssemblies()
                .SelectMany(assembly => assembly.GetTypes())
                .Where(type => !IsGenerated(type))
                .SelectMany(CanChange),
        ];
        string[] changing = [.. found.Except(_known)];
        Assert.True(
            changing.Length == 0,
            "These can change. A value of one game belongs into the game, a table into an IReadOnlyList:\n"
                + string.Join("\n", changing)
        );
        // What is known is still there, and the search has seen it.
        Assert.Empty(_known.Except(found));
    }

    [Fact]
    public void The_search_finds_what_can_change() =>
        Assert.Equal(
            ["Samples.counter", "Samples.list", "Samples.table", "Samples.holder", "Samples.holders", "Many`1[T].list"],
            CanChange(typeof(Samples))
                .Concat(CanChange(typeof(Many<>)))
                .Select(static name => name[(name.IndexOf('+') + 1)..])
        );

    /// <summary>All projects of which the program is made: its build has written them down.</summary>
    static List<Assembly> ReadOwnAssemblies()
    {
        using JsonDocument built = JsonDocument.Parse(
            File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Desktop.deps.json"))
        );
        return
        [
            .. built
                .RootElement.GetProperty("libraries")
                .EnumerateObject()
                .Where(static library => library.Value.GetProperty("type").ValueEquals("project"))
                .Select(static library => Assembly.Load(library.Name.Split('/')[0])),
        ];
    }

    static IEnumerable<string> CanChange(Type type) =>
        type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            // Pointers to the graphics driver's functions are the same for all games.
            .Where(field => !field.IsLiteral && !field.FieldType.IsFunctionPointer)
            .Where(field => !field.IsInitOnly || !IsFixed(field.FieldType, ValueTypeOf(field)))
            .Select(field => $"{type}.{field.Name}");

    /// <summary>A generic class has no values before its types are known, so there the field's type decides.</summary>
    static Type? ValueTypeOf(FieldInfo field) =>
        field.DeclaringType is { ContainsGenericParameters: true } ? field.FieldType : field.GetValue(null)?.GetType();

    static bool IsFixed(Type declared, Type? actual) =>
        actual is null || IsFixed(IsReadOnlyList(declared) ? declared : actual, []);

    static bool IsFixed(Type type, HashSet<Type> seen)
    {
        if (IsPlainValue(type) || !seen.Add(type))
            return true;
        if (IsReadOnlyList(type))
            return type.GetGenericArguments().All(element => IsFixed(element, seen));
        if (type.IsArray)
            return false;
        if (type.Namespace is { } space && space.StartsWith("System", StringComparison.Ordinal))
            return type.IsValueType || NeverChanges(space);
        // A struct in a readonly field can't change with its fields.
        return FieldsOf(type).All(field => (field.IsInitOnly || type.IsValueType) && IsFixed(field.FieldType, seen));
    }

    /// <summary>Or a dictionary that can only be read.</summary>
    static bool IsReadOnlyList(Type type) =>
        type.IsInterface && type.Name.StartsWith("IReadOnly", StringComparison.Ordinal);

    static bool IsPlainValue(Type type) =>
        type.IsPrimitive
        || type.IsEnum
        || type == typeof(object)
        || type == typeof(string)
        || type.IsAssignableTo(typeof(Delegate))
        || type.IsAssignableTo(typeof(Type));

    /// <summary>Whether what the platform has in this namespace stays as it was made.</summary>
    static bool NeverChanges(string space) =>
        space
            is "System.Collections.Immutable"
                or "System.Collections.Frozen"
                or "System.Text.RegularExpressions"
                or "System.Globalization"
                or "System.Buffers";

    /// <summary>Its own ones and those that it inherits.</summary>
    static IEnumerable<FieldInfo> FieldsOf(Type type)
    {
        const BindingFlags Declared =
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        for (Type? at = type; at is not null && at != typeof(object); at = at.BaseType)
            foreach (FieldInfo field in at.GetFields(Declared))
                yield return field;
    }

    static bool IsGenerated(Type type) =>
        type.Name.StartsWith('<')
        || type.IsDefined(typeof(CompilerGeneratedAttribute))
        || type.IsDefined(typeof(GeneratedCodeAttribute))
        || (type.DeclaringType is { } outer && IsGenerated(outer));

    public static class Samples
    {
        public static int counter = 1;
        public static readonly List<int> list = [];
        public static readonly int[] table = [1];
        public static readonly Holder holder = new();
        public static readonly IReadOnlyList<int> fixedTable = [1];
        public static readonly IReadOnlyList<Holder> holders = [new()];
        public static readonly object mark = new();
        public static readonly string text = "a";
    }

    public static class Many<T>
    {
        public static readonly List<T> list = [];
        public static readonly IReadOnlyList<T> fixedTable = [];
    }

    public sealed class Holder
    {
        public int value = 1;
    }
}

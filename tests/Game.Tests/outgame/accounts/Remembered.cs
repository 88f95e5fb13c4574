using System.Reflection;
using Engine;
using OutGame.Backend;

/// <summary>Looks through the memory of the running game for what the server has said of an account.</summary>
sealed class Remembered
{
    readonly HashSet<Type> _answers = [];
    readonly HashSet<object> _seen = new(ReferenceEqualityComparer.Instance);
    readonly SortedSet<string> _found = new(StringComparer.Ordinal);

    Remembered()
    {
        foreach (Type client in typeof(BackendClients).Assembly.GetTypes().Where(IsClient))
        foreach (MethodInfo function in client.GetMethods())
            if (function.ReturnType is { IsGenericType: true } task)
                AddRecords(task, _answers);
        HashSet<Type> kept = [];
        AddRecords(typeof(GameSaveData), kept);
        _answers.ExceptWith(kept);
        // The store sells the same to everybody.
        _answers.Remove(typeof(StoreProductFb));
    }

    static bool IsClient(Type type) => type.Name.EndsWith("BackendClient", StringComparison.Ordinal);

    static void AddRecords(Type type, HashSet<Type> into)
    {
        foreach (Type inner in type.GetGenericArguments())
            AddRecords(inner, into);
        if (type.GetElementType() is { } element)
            AddRecords(element, into);
        else if (type.Assembly == typeof(GameSaveData).Assembly && type.IsClass && into.Add(type))
            foreach (FieldInfo field in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
                AddRecords(field.FieldType, into);
    }

    /// <summary>The parts of the game that know an answer, each with the answer's class.</summary>
    public static IReadOnlyCollection<string> Find()
    {
        var search = new Remembered();
        foreach (object part in Game.All<object>())
            search.Look(part, part.GetType().Name);
        return search._found;
    }

    void Look(object? thing, string where)
    {
        // Screens go with their scene, and another account begins with a new one. A context of the runtime leads to all
        // tests that run beside this one.
        if (thing is null or string or Delegate or Type or SceneObject or Game or ExecutionContext || !_seen.Add(thing))
            return;
        Type type = thing.GetType();
        if (_answers.Contains(type))
            _found.Add($"{where}: {type.Name}");
        else if (thing is Array list && !type.GetElementType()!.IsPrimitive)
            foreach (object? one in list)
                LookInside(one, where);
        else if (!type.IsPrimitive && !type.IsEnum && !type.IsArray && !ForgetsByItself(type))
            foreach (FieldInfo field in FieldsOf(type))
                LookInside(field.GetValue(thing), IsOfGame(field) ? $"{where}.{field.Name}" : where);
    }

    void LookInside(object? thing, string where)
    {
        if (thing is not Component)
            Look(thing, where);
    }

    /// <summary>Whether it knows whose answer it has, and shows it to nobody else.</summary>
    static bool ForgetsByItself(Type type) =>
        type.IsGenericType && type.GetGenericTypeDefinition() == typeof(ReadCache<>)
        || FieldsOf(type).Any(static field => IsOfGame(field) && field.Name is "Uid" or "<Uid>k__BackingField");

    static bool IsOfGame(FieldInfo field) => field.DeclaringType!.Assembly == typeof(BackendClients).Assembly;

    static IEnumerable<FieldInfo> FieldsOf(Type type)
    {
        for (Type? level = type; level is not null; level = level.BaseType)
            foreach (
                FieldInfo field in level.GetFields(
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
                )
            )
                if (!field.FieldType.IsPrimitive && !field.FieldType.IsPointer && !field.FieldType.IsByRefLike)
                    yield return field;
    }
}

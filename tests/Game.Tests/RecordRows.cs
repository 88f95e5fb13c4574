using System.Reflection;

/// <summary>
/// Says of records how they look as JSON, one row for each: its public fields with their types, and with what one that
/// is left out is read as, unless that is empty, 0 or false. All records in them come along.
/// </summary>
sealed class RecordRows
{
    static readonly Dictionary<Type, string> _names = new()
    {
        [typeof(string)] = "text",
        [typeof(bool)] = "flag",
        [typeof(int)] = "int",
        [typeof(long)] = "long",
        [typeof(float)] = "float",
        [typeof(double)] = "double",
    };

    readonly HashSet<Type> _seen = [];

    public SortedSet<string> Records { get; } = new(StringComparer.Ordinal);

    /// <summary>What the numbers in fields of these types mean.</summary>
    public SortedSet<string> Enums { get; } = new(StringComparer.Ordinal);

    public void Add(Type type)
    {
        if (type.IsArray)
            Add(type.GetElementType());
        foreach (Type part in type.GetGenericArguments())
            Add(part);
        if (type.IsArray || type.IsGenericParameter || type.Assembly == typeof(object).Assembly || !_seen.Add(type))
            return;
        if (type.IsEnum)
            Enums.Add($"| `{NameOf(type)}` | {string.Join(", ", ValuesOf(type))} |");
        else
            Records.Add($"| `{NameOf(type)}` | {string.Join(", ", FieldsOf(type))} |");
    }

    /// <summary>"Total" counts the others, and moves on with each new one.</summary>
    static IEnumerable<string> ValuesOf(Type type) =>
        Enum.GetNames(type).Where(static name => name != "Total").Select(name => $"{Enum.Parse(type, name):D} {name}");

    /// <summary>Those of the base record first, as they are written.</summary>
    IEnumerable<string> FieldsOf(Type type)
    {
        object made = Activator.CreateInstance(type, true);
        var fields = new List<string>();
        for (Type? at = type; at is not null; at = at.BaseType)
            fields.InsertRange(
                0,
                at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                    .Where(field => !field.IsDefined(typeof(NonSerializedAttribute)))
                    .Select(field =>
                    {
                        Add(field.FieldType);
                        return $"{field.Name} {NameOf(field.FieldType)}{Default(field.GetValue(made))}";
                    })
            );
        return fields;
    }

    static string NameOf(Type type) =>
        type.IsArray ? $"list of {NameOf(type.GetElementType())}"
        : type.IsNested ? $"{type.DeclaringType.Name}.{type.Name}"
        : !type.IsGenericType ? _names.GetValueOrDefault(type, type.Name)
        : type.GetGenericTypeDefinition() == typeof(List<>) ? $"list of {NameOf(type.GetGenericArguments()[0])}"
        : $"map of {NameOf(type.GetGenericArguments()[1])}";

    static string Default(object? value) =>
        value switch
        {
            null => " = null",
            bool flag => flag ? " = true" : "",
            string or System.Collections.IEnumerable => "",
            IConvertible number when !value.GetType().IsEnum => Convert.ToDouble(number, null) == 0
                ? ""
                : FormattableString.Invariant($" = {number}"),
            _ => "",
        };
}

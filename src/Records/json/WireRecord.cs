/*
 * Writes an object's public fields as a JSON object and fills an object from one, using
 * reflection. The field table is built on first use and asks WireJson for the converter of each
 * field's type, so nested records come back to this class. Reading changes a present record in
 * place and leaves alone the fields that the text lacks or gives as null. Keys without a field go
 * to the store of unknown fields if WireJson has one, and are skipped otherwise.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.Json;

/// <summary>One object with its fields in declared order, those of the base first.</summary>
sealed class WireRecord : WireValue
{
    /// <summary>No real record comes near it, so a deeper one must hold itself.</summary>
    const int DeepestWritten = 100;

    readonly Type _type;
    readonly WireJson _json;
    readonly Lazy<Field[]> _fields;
    readonly Lazy<bool> _holdsItself;

    public WireRecord(Type type, WireJson json)
    {
        // Interfaces count as abstract. The second test catches types such as int? and HashSet,
        // while lists and maps with text keys got their own converters in WireJson before.
        if (
            type.IsAbstract
            || (type.IsGenericType && type.Namespace?.StartsWith("System", StringComparison.Ordinal) == true)
            || type.IsAssignableTo(typeof(Delegate))
        )
            throw new NotSupportedException(
                $"{type} can be neither saved nor sent. Mark the field [NonSerialized] if it needn't be."
            );
        (_type, _json) = (type, json);
        // Made when first needed, since records may hold each other.
        _fields = new(FindFields);
        _holdsItself = new(() => Reaches(_type, []));
    }

    // Only Nullable<T> would give null, and no record is one.
    public override object Absent => Activator.CreateInstance(_type, true)!;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Write(Utf8JsonWriter into, object? value)
    {
        // A missing record is written with its defaults, and its own null record fields are then
        // filled the same way, level by level.
        if (value is null)
        {
            // The default of a record that holds its own kind would never end.
            if (_holdsItself.Value)
            {
                into.WriteNullValue();
                return;
            }
            value = Absent;
        }
        // Open lists and maps count towards the depth too. Without this check, a cycle of objects
        // would recurse until the writer's limit or the stack gave out.
        if (into.CurrentDepth > DeepestWritten)
            throw new InvalidOperationException($"A {_type.Name} holds itself and can't be written.");
        into.WriteStartObject();
        foreach (Field field in _fields.Value)
        {
            object? part = field.Info.GetValue(value);
            if (part is null && _json.LeavesOutAbsent)
                continue;
            into.WritePropertyName(field.Name);
            field.Value.Write(into, part);
        }
        // They come after the known fields, and are found by the object itself, not by its
        // content.
        _json.Unknown?.Write(into, value);
        into.WriteEndObject();
    }

    public override object Read(ref Utf8JsonReader from, object? present)
    {
        if (from.TokenType != JsonTokenType.StartObject)
            throw Expected("a record", from);
        object record = present ?? Absent;
        Field[] fields = _fields.Value;
        int next = 0;
        while (from.Read() && from.TokenType == JsonTokenType.PropertyName)
        {
            Field? field = Find(fields, ref next, from);
            if (field is null && _json.Unknown is { } unknown)
            {
                // Take expects the reader still at the name and leaves it at the end of the value,
                // so the loop can go on from there.
                unknown.Take(record, ref from);
                continue;
            }
            // Moves from the name to its value. A null value needs no Skip, being a single token.
            from.Read();
            if (field is null)
                from.Skip();
            else if (from.TokenType != JsonTokenType.Null)
                Read(ref from, field, record);
        }
        return record;
    }

    void Read(ref Utf8JsonReader from, Field field, object record)
    {
        // Only records are merged with what is there; lists and maps are replaced, so their
        // present value isn't fetched.
        object? present = field.Value is WireRecord ? field.Info.GetValue(record) : null;
        try
        {
            // Setting it back matters even for a present record: a struct was changed in a boxed
            // copy, not in the field.
            field.Info.SetValue(record, field.Value.Read(ref from, present));
        }
        catch (JsonException problem) when (problem is { LineNumber: null, Data.Count: 0 })
        {
            // Named once, where it happened. Mistakes of the JSON itself have their line already.
            throw new JsonException($"{_type.Name}.{field.Info.Name}: {problem.Message}", problem)
            {
                Data = { ["named"] = true },
            };
        }
    }

    /// <summary>Keys mostly come in our own order, so the search begins behind the last one found.</summary>
    static Field? Find(Field[] fields, ref int next, in Utf8JsonReader from)
    {
        for (int i = 0; i < fields.Length; i++)
        {
            // Wraps around at the end: with 5 fields and next at 3, the order is 3, 4, 0, 1, 2. A
            // key that isn't found costs a full round and leaves next as it was.
            int at = next + i < fields.Length ? next + i : next + i - fields.Length;
            if (!from.ValueTextEquals(fields[at].Name.EncodedUtf8Bytes))
                continue;
            next = at + 1 < fields.Length ? at + 1 : 0;
            return fields[at];
        }
        return null;
    }

    Field[] FindFields()
    {
        Field[] fields =
        [
            .. FieldsOf(_type)
                .Select(info => new Field(info, JsonEncodedText.Encode(info.Name), _json.ValueOf(info.FieldType))),
        ];
        // A struct such as DateTime shows no public fields, so it would be written as {} and lose
        // its value unnoticed.
        return fields.Length > 0 || !_type.IsValueType
            ? fields
            : throw new NotSupportedException($"{_type} has no public fields that could be saved or sent.");
    }

    static IEnumerable<FieldInfo> FieldsOf(Type type)
    {
        // A stack gives back the topmost base type first. DeclaredOnly keeps inherited fields from
        // being listed again for each derived type.
        var line = new Stack<Type>();
        for (Type? at = type; at is not null; at = at.BaseType)
            line.Push(at);
        return line.SelectMany(at =>
                at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
            )
            .Where(static field => !field.IsDefined(typeof(NonSerializedAttribute)));
    }

    /// <summary>
    /// Follows only fields that are records themselves, since a missing list or map is written
    /// empty and ends there. The set of seen types stops the search from circling among other
    /// records that hold each other.
    /// </summary>
    bool Reaches(Type wanted, HashSet<Type> seen)
    {
        foreach (Field field in _fields.Value)
            if (
                field.Value is WireRecord record
                && (record._type == wanted || (seen.Add(record._type) && record.Reaches(wanted, seen)))
            )
                return true;
        return false;
    }

    sealed record Field(FieldInfo Info, JsonEncodedText Name, WireValue Value);
}

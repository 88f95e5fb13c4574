using System.Buffers;
using System.Collections.Concurrent;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

/// <summary>
/// The JSON of saves and of the wire: public fields under their exact names, those of the base record first, enums as
/// numbers. Written, an absent text is "", an absent list [], an absent map {} and an absent record one with its
/// defaults. Read, a missing or null key keeps the value that is there; a present list or map replaces. One instance
/// serves all threads.
/// </summary>
public sealed class WireJson
{
    /// <summary>How deep records may lie in each other. Real ones come nowhere near it.</summary>
    public const int MaxDepth = 200;

    readonly ConcurrentDictionary<Type, WireValue> _values = new();
    readonly ConcurrentBag<(ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer)> _spare = [];

    /// <summary>Leaves out fields that are null, so that the reader keeps its own defaults.</summary>
    public bool LeavesOutAbsent { get; init; }

    /// <summary>
    /// Whether what was read and has no field here is written again with its record, so that an older version of the
    /// game takes nothing from a newer one.
    /// </summary>
    public bool KeepsUnknown
    {
        get => Unknown is not null;
        init => Unknown = value ? new() : null;
    }

    internal UnknownFields? Unknown { get; private init; }

    /// <summary>Longer lists are refused. No honest program sends one; it would only keep the server busy.</summary>
    public int LongestList { get; init; } = int.MaxValue;

    /// <summary>
    /// All fields that the record has, also those that the caller's type doesn't know. No record is written as null.
    /// </summary>
    public string Write(object? record)
    {
        (ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer) spare = Take();
        Write(record, spare.Writer);
        string json = Encoding.UTF8.GetString(spare.Text.WrittenSpan);
        Give(spare);
        return json;
    }

    /// <summary>As bytes, for texts so long that making strings of them would cost more than writing them.</summary>
    public void Write(object? record, IBufferWriter<byte> into)
    {
        (ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer) spare = Take();
        spare.Writer.Reset(into);
        Write(record, spare.Writer);
        spare.Writer.Reset(spare.Text);
        Give(spare);
    }

    /// <summary>Shares nothing with the record.</summary>
    public T Copy<T>(T record)
        where T : class
    {
        (ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer) spare = Take();
        Write(record, spare.Writer);
        T copy = (T)Read(spare.Text.WrittenSpan, record.GetType(), null)!; // A written record never says null.
        Give(spare);
        return copy;
    }

    /// <summary>
    /// A new record filled from the text; null only when the text says null. An empty text is malformed.
    /// </summary>
    /// <exception cref="WireJsonException">The text is no JSON or doesn't fit the record.</exception>
    public T? Read<T>(string text)
        where T : class => (T?)Read(text, typeof(T), null);

    /// <summary>
    /// Changes what the text holds and leaves the rest. What was read before a mistake in the text stays.
    /// </summary>
    /// <exception cref="WireJsonException">The text is no JSON or doesn't fit the record.</exception>
    public void ReadInto<T>(string text, T record)
        where T : class => Read(text, record.GetType(), record);

    /// <inheritdoc cref="ReadInto{T}(string, T)"/>
    public void ReadInto<T>(ReadOnlySpan<byte> text, T record)
        where T : class => Read(text, record.GetType(), record);

    /// <summary>
    /// Call it when one record takes the place of another, so that it also gets the other one's unknown fields.
    /// </summary>
    public void PassUnknown(object from, object to) => Unknown?.Pass(from, to);

    object? Read(string text, Type type, object? into)
    {
        byte[] bytes = ArrayPool<byte>.Shared.Rent(Encoding.UTF8.GetMaxByteCount(text.Length));
        try
        {
            return Read(bytes.AsSpan(0, Encoding.UTF8.GetBytes(text, bytes)), type, into);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(bytes);
        }
    }

    object? Read(ReadOnlySpan<byte> text, Type type, object? into)
    {
        var reader = new Utf8JsonReader(text, new JsonReaderOptions { MaxDepth = MaxDepth });
        try
        {
            reader.Read();
            object? record = reader.TokenType == JsonTokenType.Null ? null : ValueOf(type).Read(ref reader, into);
            reader.Read(); // Anything behind the record throws here.
            return record;
        }
        catch (JsonException problem)
        {
            throw new WireJsonException(type, problem.Message, reader.BytesConsumed, problem);
        }
    }

    void Write(object? record, Utf8JsonWriter writer)
    {
        if (record is null)
            writer.WriteNullValue();
        else
            ValueOf(record.GetType()).Write(writer, record);
        writer.Flush();
    }

    (ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer) Take()
    {
        if (_spare.TryTake(out (ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer) spare))
            return spare;
        var text = new ArrayBufferWriter<byte>(4096);
        return (
            text,
            new Utf8JsonWriter(
                text,
                new()
                {
                    Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
                    SkipValidation = true,
                    MaxDepth = MaxDepth,
                }
            )
        );
    }

    void Give((ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer) spare)
    {
        spare.Text.ResetWrittenCount();
        spare.Writer.Reset();
        _spare.Add(spare);
    }

    internal WireValue ValueOf(Type type) =>
        _values.TryGetValue(type, out WireValue? known) ? known : _values.GetOrAdd(type, Make(type));

    WireValue Make(Type type)
    {
        if (type == typeof(string))
            return new WireText();
        if (type == typeof(bool))
            return new WireFlag();
        if (type.IsEnum || type.IsPrimitive)
            return new WireNumber(type);
        if (type.IsSZArray)
            return new WireList(type, ValueOf(type.GetElementType()!), LongestList); // Arrays have an element type.
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return new WireList(type, ValueOf(type.GetGenericArguments()[0]), LongestList);
        if (
            type.IsGenericType
            && type.GetGenericTypeDefinition() == typeof(Dictionary<,>)
            && type.GetGenericArguments() is [var key, var value]
            && key == typeof(string)
        )
            return new WireMap(type, ValueOf(value));
        return new WireRecord(type, this);
    }
}

using System.Buffers;
using System.Runtime.CompilerServices;
using System.Text.Json;

/// <summary>
/// Fields that our records lack, since a newer version of the game has written them. They live as long as the record
/// that they came with.
/// </summary>
sealed class UnknownFields
{
    readonly ConditionalWeakTable<object, Dictionary<string, byte[]>> _ofRecords = [];

    // Nearly always there are none, and then no record is looked up.
    volatile bool _areAny;

    /// <param name="from">Stands at a name, and afterwards at the end of its value.</param>
    public void Take(object record, ref Utf8JsonReader from)
    {
        Utf8JsonReader name = from;
        from.Read();
        using JsonDocument value = JsonDocument.ParseValue(ref from);
        var text = new ArrayBufferWriter<byte>();
        using var writer = new Utf8JsonWriter(text, new() { MaxDepth = WireJson.MaxDepth });
        try
        {
            value.WriteTo(writer);
            writer.Flush();
            // A name is never null.
            _ofRecords.GetOrCreateValue(record)[name.GetString()!] = text.WrittenSpan.ToArray();
            _areAny = true;
        }
        // Half a character could never be written again.
        catch (Exception problem) when (problem is InvalidOperationException or ArgumentException) { }
    }

    public void Write(Utf8JsonWriter into, object record)
    {
        if (!_areAny || !_ofRecords.TryGetValue(record, out Dictionary<string, byte[]>? fields))
            return;
        foreach ((string name, byte[] value) in fields)
        {
            into.WritePropertyName(name);
            into.WriteRawValue(value, skipInputValidation: true);
        }
    }

    public void Pass(object from, object to)
    {
        if (_ofRecords.TryGetValue(from, out Dictionary<string, byte[]>? fields))
            _ofRecords.AddOrUpdate(to, fields);
    }
}

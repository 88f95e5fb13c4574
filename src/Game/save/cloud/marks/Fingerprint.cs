using System.Buffers;
using System.Security.Cryptography;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

/// <summary>
/// A short text that changes with any value of a record. It is the same in all versions of the game: a field that a
/// later one has added counts only once it holds something (<see cref="OldMarks.FirstFields"/>).
/// </summary>
public static class Fingerprint
{
    public static string Of(object record)
    {
        JsonNode values = JsonNode.Parse(new WireJson().Write(record))!; // A record is never written as null.
        LeaveOutUnused(values);
        var text = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(text, new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping }))
            values.WriteTo(writer);
        return Convert.ToHexStringLower(SHA256.HashData(text.WrittenSpan).AsSpan(0, 8));
    }

    static void LeaveOutUnused(JsonNode? value)
    {
        if (value is JsonArray list)
            foreach (JsonNode? one in list)
                LeaveOutUnused(one);
        if (value is not JsonObject record)
            return;
        foreach ((string name, JsonNode? field) in record.ToArray())
            if (!OldMarks.FirstFields.Contains(name) && IsEmpty(field))
                record.Remove(name);
            else
                LeaveOutUnused(field);
    }

    static bool IsEmpty(JsonNode? value) =>
        value switch
        {
            JsonObject record => record.All(static field => IsEmpty(field.Value)),
            JsonArray list => list.All(IsEmpty),
            _ => value?.ToJsonString() is null or "0" or "false" or "\"\"",
        };
}

/*
 * Writes a dictionary with text keys as a JSON object and reads it back, leaving the values to the
 * converter of their type. A null map is written as {}. Reading fills a new map, so entries that
 * the text lacks are gone afterwards.
 */
using System.Collections;
using System.Text.Json;

/// <summary>An object whose keys are data.</summary>
sealed class WireMap(Type type, WireValue value) : WireValue
{
    public override object Absent => Activator.CreateInstance(type)!; // A map has a constructor.

    public override void Write(Utf8JsonWriter into, object? map)
    {
        into.WriteStartObject();
        if (map is IDictionary entries)
            foreach (DictionaryEntry entry in entries)
            {
                into.WritePropertyName((string)entry.Key);
                value.Write(into, entry.Value);
            }
        into.WriteEndObject();
    }

    public override object Read(ref Utf8JsonReader from, object? present)
    {
        if (from.TokenType != JsonTokenType.StartObject)
            throw Expected("a map", from);
        var map = (IDictionary)Absent;
        while (from.Read() && from.TokenType == JsonTokenType.PropertyName)
        {
            string key;
            try
            {
                // A key is never null.
                key = from.GetString()!;
            }
            catch (InvalidOperationException problem)
            {
                // As a JsonException it gets the field's name in WireRecord and leaves WireJson as
                // a WireJsonException.
                throw new JsonException("half a character in a key", problem);
            }
            from.Read();
            // Setting by key lets the last of two equal keys win, where Add would throw.
            map[key] = from.TokenType == JsonTokenType.Null ? value.Absent : value.Read(ref from, null);
        }
        return map;
    }
}

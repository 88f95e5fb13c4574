/*
 * Turns arrays and lists into JSON arrays and back, leaving each element to the converter of the
 * element type. A null list is written as []. Reading builds a new list and ignores the present
 * one, so the text replaces what was there.
 */
using System.Collections;
using System.Runtime.CompilerServices;
using System.Text.Json;

/// <summary>Arrays and lists.</summary>
sealed class WireList(Type type, WireValue element, int longest) : WireValue
{
    // Every array type has an element type.
    readonly Type _element = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];

    // A list has a constructor.
    public override object Absent => type.IsArray ? Array.CreateInstance(_element, 0) : Activator.CreateInstance(type)!;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Write(Utf8JsonWriter into, object? value)
    {
        into.WriteStartArray();
        if (value is IList list)
            for (int i = 0; i < list.Count; i++)
                element.Write(into, list[i]);
        into.WriteEndArray();
    }

    public override object Read(ref Utf8JsonReader from, object? present)
    {
        if (from.TokenType != JsonTokenType.StartArray)
            throw Expected("a list", from);
        // An array can't grow and its length is unknown until the end, so its elements gather in
        // an ArrayList first.
        IList list = type.IsArray ? new ArrayList() : (IList)Absent;
        while (from.Read() && from.TokenType != JsonTokenType.EndArray)
        {
            // Tested before adding: with a limit of 2, the third element throws, even if it is
            // null.
            if (list.Count >= longest)
                throw new JsonException($"expected at most {longest} things in a list");
            list.Add(from.TokenType == JsonTokenType.Null ? element.Absent : element.Read(ref from, null));
        }
        return list is ArrayList parts ? parts.ToArray(_element) : list;
    }
}

/*
 * Writes texts as JSON strings, with null as the empty text, and refuses other tokens when
 * reading, so a number isn't turned into text.
 */
using System.Runtime.CompilerServices;
using System.Text.Json;

sealed class WireText : WireValue
{
    public override object Absent => "";

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Write(Utf8JsonWriter into, object? value) => into.WriteStringValue((string?)value ?? "");

    public override object Read(ref Utf8JsonReader from, object? present)
    {
        if (from.TokenType != JsonTokenType.String)
            throw Expected("a text", from);
        try
        {
            // A text token is never null.
            return from.GetString()!;
        }
        catch (InvalidOperationException problem)
        {
            throw new JsonException("half a character in a text", problem);
        }
    }
}

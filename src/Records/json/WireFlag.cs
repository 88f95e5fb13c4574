/*
 * Writes booleans as JSON true or false, with null as false, and when reading accepts just those
 * two tokens, so 1 or "true" in quotes is refused.
 */
using System.Runtime.CompilerServices;
using System.Text.Json;

sealed class WireFlag : WireValue
{
    /// <summary>
    /// Boxed once, so reading a flag allocates nothing.
    /// </summary>
    readonly object _yes = true,
        _no = false;

    public override object Absent => _no;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Write(Utf8JsonWriter into, object? value) => into.WriteBooleanValue(value is true);

    public override object Read(ref Utf8JsonReader from, object? present) =>
        from.TokenType switch
        {
            JsonTokenType.True => _yes,
            JsonTokenType.False => _no,
            _ => throw Expected("true or false", from),
        };
}

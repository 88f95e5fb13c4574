using System.Runtime.CompilerServices;
using System.Text.Json;

/// <summary>
/// How the values of one type are written and read. Never changes once it is made. Writing is compiled at full speed at
/// once: otherwise the first saves after each start take three times as long.
/// </summary>
abstract class WireValue
{
    public abstract void Write(Utf8JsonWriter into, object? value);

    /// <summary>`present` is the value that is there; only records keep parts of it.</summary>
    public abstract object Read(ref Utf8JsonReader from, object? present);

    /// <summary>What a null inside a list becomes, since lists have no gaps.</summary>
    public abstract object Absent { get; }

    protected static JsonException Expected(string what, in Utf8JsonReader from) =>
        new($"expected {what}, found {from.TokenType}");
}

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

sealed class WireFlag : WireValue
{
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

/// <summary>
/// All numbers and enums. 64 bits stay exact; what is no number is written as 0, since JSON has no word for it.
/// </summary>
sealed class WireNumber(Type type) : WireValue
{
    readonly TypeCode _code = Type.GetTypeCode(type);

    public override object Absent { get; } = Activator.CreateInstance(type)!; // Numbers always have a default.

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Write(Utf8JsonWriter into, object? value)
    {
        // A field of a number is never null.
        switch (_code)
        {
            case TypeCode.Int32:
                into.WriteNumberValue((int)value!);
                break;
            case TypeCode.Single:
                into.WriteNumberValue(float.IsFinite((float)value!) ? (float)value : 0);
                break;
            case TypeCode.Int64:
                into.WriteNumberValue((long)value!);
                break;
            case TypeCode.Double:
                into.WriteNumberValue(double.IsFinite((double)value!) ? (double)value : 0);
                break;
            case TypeCode.UInt64:
                into.WriteNumberValue((ulong)value!);
                break;
            case TypeCode.Char:
                into.WriteNumberValue((char)value!);
                break;
            default:
                into.WriteNumberValue(Convert.ToInt64(value));
                break;
        }
    }

    public override object Read(ref Utf8JsonReader from, object? present)
    {
        if (from.TokenType != JsonTokenType.Number)
            throw Expected("a number", from);
        if (_code == TypeCode.Single)
            return (float)from.GetDouble();
        if (_code == TypeCode.Double)
            return from.GetDouble();
        if (_code == TypeCode.UInt64 && from.TryGetUInt64(out ulong large))
            return type.IsEnum ? Enum.ToObject(type, large) : large;
        // Other programs write whole numbers as 3.0 or 1e3.
        if (!from.TryGetInt64(out long whole))
            whole = from.GetDouble() is > -9.2e18 and < 9.2e18 and var real ? (long)real : throw TooLarge();
        if (_code == TypeCode.Int32 && whole == (int)whole && !type.IsEnum)
            return (int)whole;
        try
        {
            object number = _code == TypeCode.Char ? checked((char)whole) : Convert.ChangeType(whole, _code);
            return type.IsEnum ? Enum.ToObject(type, number) : number;
        }
        catch (OverflowException)
        {
            throw TooLarge();
        }
    }

    JsonException TooLarge() => new($"number too large for {type.Name}");
}

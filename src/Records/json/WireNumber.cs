using System.Runtime.CompilerServices;
using System.Text.Json;

/// <summary>
/// All numbers and enums. 64 bits stay exact. NaN and infinity are written as 0, since JSON has no word for them.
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
            case TypeCode.Single:
                into.WriteNumberValue(float.IsFinite((float)value!) ? (float)value : 0);
                break;
            case TypeCode.Double:
                into.WriteNumberValue(double.IsFinite((double)value!) ? (double)value : 0);
                break;
            case TypeCode.UInt64:
                into.WriteNumberValue((ulong)value!);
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
        try
        {
            object number = Convert.ChangeType(whole, _code);
            return type.IsEnum ? Enum.ToObject(type, number) : number;
        }
        catch (OverflowException)
        {
            throw TooLarge();
        }
    }

    JsonException TooLarge() => new($"number too large for {type.Name}");
}

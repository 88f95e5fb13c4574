/*
 * Carries one named value of an event as a string, a whole number or a floating-point number. The
 * factories, mostly reached through the Of overloads, set Kind and the one field that belongs to
 * it, and the readers at the end choose the field by Kind. The struct can't be changed, so marking
 * a value for Firebase only, or taking the mark off, makes a copy.
 */
using System.Globalization;
using System.Text.Json;

namespace OutGame.Analytics;

/// <summary>
/// A new kind needs its own case in ToAirbridgeValue, ToDebugString and WriteTo, since they treat
/// an unknown one as a string.
/// </summary>
public enum AnalyticsParamKind
{
    /// <summary>
    /// Being 0, this is also the kind of a default AnalyticsParam, whose name and string are null.
    /// </summary>
    String = 0,
    Long = 1,
    Double = 2,
}

/// <summary>One named value of an event.</summary>
public readonly struct AnalyticsParam
{
    public readonly string Name;
    public readonly AnalyticsParamKind Kind;

    /// <summary>Left out of the copy for an <see cref="IAttributionService"/>.</summary>
    public readonly bool FirebaseOnly;

    /// <summary>
    /// Only the field that matches Kind means anything; the other two keep their defaults.
    /// </summary>
    readonly string _stringValue;
    readonly long _longValue;
    readonly double _doubleValue;

    /// <summary>
    /// Private, so that outside code goes through the factories and Kind can't disagree with the
    /// field that is filled.
    /// </summary>
    AnalyticsParam(
        string name,
        AnalyticsParamKind kind,
        string stringValue = "",
        long longValue = 0,
        double doubleValue = 0,
        bool firebaseOnly = false
    )
    {
        Name = name;
        Kind = kind;
        FirebaseOnly = firebaseOnly;
        _stringValue = stringValue;
        _longValue = longValue;
        _doubleValue = doubleValue;
    }

    public static AnalyticsParam String(string name, string value) =>
        new(name, AnalyticsParamKind.String, stringValue: value);

    public static AnalyticsParam Long(string name, long value) => new(name, AnalyticsParamKind.Long, longValue: value);

    public static AnalyticsParam Double(string name, double value) =>
        new(name, AnalyticsParamKind.Double, doubleValue: value);

    /// <summary>
    /// There is no kind for truth values: true becomes the Long 1 and false the Long 0.
    /// </summary>
    public static AnalyticsParam Bool(string name, bool value) => Long(name, value ? 1 : 0);

    public static AnalyticsParam Of(string name, string value) => String(name, value);

    public static AnalyticsParam Of(string name, int value) => Long(name, value);

    public static AnalyticsParam Of(string name, long value) => Long(name, value);

    public static AnalyticsParam Of(string name, double value) => Double(name, value);

    /// <summary>
    /// The float is widened, which shows its rounding: 0.1f is written as 0.10000000149011612.
    /// </summary>
    public static AnalyticsParam Of(string name, float value) => Double(name, value);

    public static AnalyticsParam Of(string name, bool value) => Bool(name, value);

    /// <summary>
    /// The original stays unmarked, so the result has to be used.
    /// </summary>
    public AnalyticsParam AsFirebaseOnly() =>
        new(Name, Kind, _stringValue, _longValue, _doubleValue, firebaseOnly: true);

    /// <summary>The value as it is written down, without the mark.</summary>
    public AnalyticsParam ToFirebaseParameter() => new(Name, Kind, _stringValue, _longValue, _doubleValue);

    /// <summary>
    /// Numbers keep their type here, boxed as double or long.
    /// </summary>
    public object ToAirbridgeValue() =>
        Kind switch
        {
            AnalyticsParamKind.Double => _doubleValue,
            AnalyticsParamKind.Long => _longValue,
            _ => _stringValue,
        };

    /// <summary>
    /// The invariant culture keeps 1.5 as "1.5" on machines that write a decimal comma.
    /// </summary>
    public string ToDebugString() =>
        Kind switch
        {
            AnalyticsParamKind.Double => _doubleValue.ToString(CultureInfo.InvariantCulture),
            AnalyticsParamKind.Long => _longValue.ToString(CultureInfo.InvariantCulture),
            _ => _stringValue,
        };

    /// <summary>A number that JSON doesn't know is written as its name.</summary>
    internal void WriteTo(Utf8JsonWriter json)
    {
        // WriteNumber throws for NaN and the infinities, so these fall through to the last branch,
        // and NaN becomes the string "NaN".
        if (Kind == AnalyticsParamKind.Long)
            json.WriteNumber(Name, _longValue);
        else if (Kind == AnalyticsParamKind.Double && double.IsFinite(_doubleValue))
            json.WriteNumber(Name, _doubleValue);
        else
            json.WriteString(Name, ToDebugString());
    }
}

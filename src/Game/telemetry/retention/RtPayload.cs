/*
 * Collects the parameters of one event in the order in which they are added. Each Add returns the
 * same object, so calls can be chained, and ToArray copies the result.
 */
namespace OutGame.Analytics;

/// <summary>What one event tells of itself. What isn't there is left out.</summary>
public sealed class RtPayload
{
    /// <summary>
    /// Only the first capacity: the list grows past it if more is added.
    /// </summary>
    readonly List<AnalyticsParam> _items = new(RetentionTelemetryCore.MaxPayloadParams);

    public int Count => _items.Count;
    public IReadOnlyList<AnalyticsParam> Items => _items;

    /// <summary>
    /// Empty text counts as missing, whereas the overloads below keep 0 and false.
    /// </summary>
    public RtPayload Add(string name, string? value) =>
        string.IsNullOrEmpty(value)
            ? this
            : Add(AnalyticsParam.String(name, RetentionTelemetryCore.ClampString(value)));

    public RtPayload Add(string name, long? value) =>
        value is { } number ? Add(AnalyticsParam.Long(name, number)) : this;

    public RtPayload Add(string name, bool? value) => value is { } flag ? Add(AnalyticsParam.Bool(name, flag)) : this;

    public AnalyticsParam[] ToArray() => [.. _items];

    RtPayload Add(AnalyticsParam parameter)
    {
        _items.Add(parameter);
        return this;
    }
}

namespace OutGame.Analytics;

/// <summary>A store for places where nothing may be kept, such as a test. The game has none of those.</summary>
public sealed class InMemoryRetentionTelemetryStore : IRetentionTelemetryStore
{
    readonly Dictionary<string, long> _anchors = [];
    bool? _hint;

    public bool TryGetAnchorMs(string uid, out long anchorMs) => _anchors.TryGetValue(uid, out anchorMs);

    public void SetAnchorMs(string uid, long anchorMs) => _anchors[uid] = anchorMs;

    public bool GetInstallWindowHint(bool defaultValue) => _hint ?? defaultValue;

    public void SetInstallWindowHint(bool value) => _hint = value;
}

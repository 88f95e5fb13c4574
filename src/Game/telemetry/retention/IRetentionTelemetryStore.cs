using System.Globalization;
using Engine;

namespace OutGame.Analytics;

/// <summary>Since when an account is watched, on this device.</summary>
public interface IRetentionTelemetryStore
{
    bool TryGetAnchorMs(string uid, out long anchorMs);
    void SetAnchorMs(string uid, long anchorMs);

    /// <summary>Whether whoever isn't signed in yet counts as new.</summary>
    bool GetInstallWindowHint(bool defaultValue);

    void SetInstallWindowHint(bool value);
}

public sealed class PersistentRetentionTelemetryStore : IRetentionTelemetryStore
{
    const string AnchorPrefix = "rt_anchor_",
        InstallHintKey = "rt_install_window_open";

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    public bool TryGetAnchorMs(string uid, out long anchorMs) =>
        long.TryParse(
            Store.GetText(AnchorPrefix + uid),
            NumberStyles.AllowLeadingSign,
            CultureInfo.InvariantCulture,
            out anchorMs
        );

    public void SetAnchorMs(string uid, long anchorMs) =>
        Store.SetText(AnchorPrefix + uid, anchorMs.ToString(CultureInfo.InvariantCulture));

    public bool GetInstallWindowHint(bool defaultValue) => Store.GetInt(InstallHintKey, defaultValue ? 1 : 0) != 0;

    public void SetInstallWindowHint(bool value) => Store.SetInt(InstallHintKey, value ? 1 : 0);
}

/// <summary>For where nothing may be kept.</summary>
public sealed class InMemoryRetentionTelemetryStore : IRetentionTelemetryStore
{
    readonly Dictionary<string, long> _anchors = [];
    bool? _hint;

    public bool TryGetAnchorMs(string uid, out long anchorMs) => _anchors.TryGetValue(uid, out anchorMs);

    public void SetAnchorMs(string uid, long anchorMs) => _anchors[uid] = anchorMs;

    public bool GetInstallWindowHint(bool defaultValue) => _hint ?? defaultValue;

    public void SetInstallWindowHint(bool value) => _hint = value;
}

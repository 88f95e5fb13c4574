/*
 * Keeps the anchor of each account and the install hint in the KeyValueStore, the anchor as text
 * under a key that ends in the uid, the hint as 1 or 0.
 */
using System.Globalization;
using Engine;

namespace OutGame.Analytics;

public sealed class PersistentRetentionTelemetryStore : IRetentionTelemetryStore
{
    const string AnchorPrefix = "rt_anchor_",
        InstallHintKey = "rt_install_window_open";

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>
    /// Null or text that is no whole number gives false and an anchor of 0.
    /// </summary>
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

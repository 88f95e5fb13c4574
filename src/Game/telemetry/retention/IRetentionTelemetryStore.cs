namespace OutGame.Analytics;

/// <summary>Since when an account is watched, on this device.</summary>
public interface IRetentionTelemetryStore
{
    bool TryGetAnchorMs(string uid, out long anchorMs);
    void SetAnchorMs(string uid, long anchorMs);

    /// <summary>Whether a player who isn't signed in yet counts as new.</summary>
    bool GetInstallWindowHint(bool defaultValue);

    void SetInstallWindowHint(bool value);
}

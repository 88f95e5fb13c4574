/// <summary>Fetches an account's save from the server.</summary>
public interface ICloudSave
{
    /// <summary>
    /// Brings the account's save to this device, where the one that lies here is older or another player's.
    /// </summary>
    Task PullAtBootAsync(string currentFirebaseUid, bool isNewAccount, bool preferCloudEvenIfNoRun);

    /// <summary>Nothing is set in it until a save was fetched.</summary>
    PullAtBootResult BuildLastPullResult();
}

/// <summary>What became of the last save that was fetched.</summary>
public sealed class PullAtBootResult
{
    public bool fetchSucceeded;
    public bool hasSnapshot;
    public bool appliedFullSnapshot;

    /// <summary>The player has come from another account and wants this one.</summary>
    public bool forceCloudPull;

    /// <summary>The run that is in progress here is the newest.</summary>
    public bool skippedByLocalActiveRun;

    /// <summary>The save on this device was another player's.</summary>
    public bool wasAlien;

    public string? error;
}

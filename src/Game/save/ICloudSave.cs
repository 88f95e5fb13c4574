/// <summary>Fetches an account's save from the server. Whoever can adds itself to the game.</summary>
public interface ICloudSave
{
    /// <summary>Puts the account's save in the place of one that belongs to another, or to nobody.</summary>
    Task PullAtBootAsync(string currentFirebaseUid, bool isNewAccount, bool preferCloudEvenIfNoRun);

    /// <summary>Null until one was fetched.</summary>
    PullAtBootResult? BuildLastPullResult();
}

/// <summary>What became of the last save that was fetched.</summary>
public sealed class PullAtBootResult
{
    public bool fetchSucceeded;
    public bool hasSnapshot;
    public bool appliedFullSnapshot;

    /// <summary>The player comes from another account, so the save of that one won't do.</summary>
    public bool forceCloudPull;

    /// <summary>The run that is in progress here is the newest.</summary>
    public bool skippedByLocalActiveRun;

    /// <summary>The save on this device was another player's.</summary>
    public bool wasAlien;

    public string? error;
}

/// <summary>Fetches an account's save from the server.</summary>
public interface ICloudSave
{
    /// <summary>
    /// Fetches the account's save, and puts it in place of the one on this device if that is older or another player's.
    /// </summary>
    Task PullAtBootAsync(string currentFirebaseUid, bool isNewAccount, bool preferCloudEvenIfNoRun);

    /// <summary>What became of the last fetch. Before the first one, nothing is set in it.</summary>
    PullAtBootResult BuildLastPullResult();
}

/// <summary>What became of the last save that was fetched.</summary>
public sealed class PullAtBootResult
{
    public bool fetchSucceeded;
    public bool hasSnapshot;
    public bool appliedFullSnapshot;

    /// <summary>The player has switched to this account, so its save counts more than the one on this device.</summary>
    public bool forceCloudPull;

    /// <summary>The server's save wasn't taken, since a run in progress here counts more.</summary>
    public bool skippedByLocalActiveRun;

    /// <summary>The save on this device was another player's.</summary>
    public bool wasAlien;

    /// <summary>The server's save can't be read here, mostly since it comes from a newer version of the game.</summary>
    public bool isUnreadable;

    public string? error;
}

/// <summary>Takes the gift of a day.</summary>
public sealed class DailyClaimRequest
{
    public string seasonId = "";
    public int day;
    public string idempotencyKey = "";

    /// <summary>
    /// The day on which the player has taken it. Without a line that may be an earlier one, and then today's gift is
    /// still his. Empty if it isn't known.
    /// </summary>
    public string takenOn = "";
}

public sealed class DailyClaimResponse
{
    public bool ok;

    /// <summary>One of the <see cref="GiftRefusals"/>.</summary>
    public string error = "";
    public string seasonId = "";
    public int day;
    public List<DailyRewardEntryFb> rewards = [];
    public bool idempotent;

    /// <summary>Null when nothing was claimed.</summary>
    public DailyStatusAfterClaimFb? statusAfterClaim;

    /// <summary>Whether the gift went by mail because there was no other place for it.</summary>
    public bool deliveredToMail;
}

public sealed class DailyRewardEntryFb
{
    public string itemId = "";
    public int count;
}

public sealed class DailyStatusAfterClaimFb
{
    public int currentDay;
    public List<int> claimedIndices = [];
    public string lastClaimDate = "";
    public bool canClaimToday;
}

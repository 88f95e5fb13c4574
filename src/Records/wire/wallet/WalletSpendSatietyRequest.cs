/// <summary>Pays for a run with stamina.</summary>
public sealed class WalletSpendSatietyRequest
{
    public int amount;
    public int selectedCharacterType;

    /// <summary>The stamina is for a mode whose runs the server doesn't keep.</summary>
    public bool suppressRunIdAssignment;

    /// <summary>The stage of the first chapter; -1 for the next one that isn't cleared.</summary>
    public int normalStageIndex = -1;
    public string clientRunId = "";
    public long clientRunSeed;
    public long clientKarmaRngSeed;
    public int rewardMultiplier = 1;
    public float rewardScale = 1;
    public string idempotencyKey = "";

    /// <summary>How long ago the player has paid. Without a line, the server hears of it late.</summary>
    public int secondsAgo;
}

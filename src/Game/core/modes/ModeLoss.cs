/// <summary>Why a special mode ends without a victory.</summary>
/// <param name="ForAccount">The reason by which the account gets back keys that were spent without the server.</param>
/// <param name="ForServer">The reason by its name in the server's books.</param>
public sealed record ModeLoss(string ForAccount, string ForServer)
{
    public static readonly ModeLoss Fallen = new("EventModeCombatDefeatRefund", "failure"),
        GivenUp = new("EventModeSettingsForfeitRefund", "give_up"),
        TimeOver = new("GoldenGhoulTimeoutRefund", "timeout");

    /// <summary>The next room can't be built.</summary>
    public static readonly ModeLoss CantGoOn = new("EventModeCombatDefeatRefund", "room_instantiate_failure");
}

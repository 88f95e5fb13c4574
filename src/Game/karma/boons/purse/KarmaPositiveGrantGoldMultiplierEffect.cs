/// <summary>
/// Gives gold in proportion to what the player holds when he takes the card.
/// </summary>
public sealed class KarmaPositiveGrantGoldMultiplierEffect : KarmaPositiveGiftEffect
{
    /// <summary>As much as the smallest card of plain gold gives.</summary>
    const int LeastExtra = 10;

    public required float multiplier;

    public override object[] GetDescriptionArguments() => [Percent(multiplier - 1)];

    protected override bool IsWorthIt => Extra >= LeastExtra;

    /// <summary>
    /// Only what comes on top: a multiplier of 1.5 with 100 gold gives 50.
    /// </summary>
    int Extra => (int)MathF.Round((multiplier - 1) * ItemManager.Instance.Gold);

    protected override void Give(Player hero)
    {
        if (Extra is > 0 and var extra)
            ItemManager.Instance.AddGold(extra);
    }
}

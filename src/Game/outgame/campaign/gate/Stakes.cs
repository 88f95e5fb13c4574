/// <summary>
/// What the player may stake on a run. What each stake needs stands in <see cref="StaminaRules.stakes"/>.
/// </summary>
static class Stakes
{
    public static IReadOnlyList<Stake> All => Rules.stakes;

    static StaminaRules Rules => UserCurrencyManager.Rules.stamina;

    public static Stake For(int multiplier) => Rules.StakeFor(multiplier);

    public static bool IsOpen(Stake stake) =>
        HasReachedStage(stake) && (!stake.isForMembers || ShopManager.Instance.Members.Has(Membership.Fullness));

    public static bool HasReachedStage(Stake stake) =>
        ClearedStages.Now.CountIn(CampaignProgressService.Chapter1Id) >= stake.fromStage;
}

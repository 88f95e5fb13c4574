using Engine;
using static PassService;

/// <summary>Counts the levels of Astra, which the server knows. Its own levels are called after hers.</summary>
sealed class AstraPass : PassKind
{
    public override bool HasGauge => true;
    public override bool HasIcon => false;

    public override int Count(BattlePassDetail pass) => pass.currentLevel;

    public override int CountAt(BattlePassDetail pass, int tier) => tier;

    /// <summary>Not every level of hers has a reward.</summary>
    public override int Reached(BattlePassDetail pass)
    {
        int level = Limit(pass.currentLevel, pass.maxLevel);
        return pass.tiers.FindLast(tier => tier.tier <= level)?.tier ?? 0;
    }

    public override void TellSource(Text text, BattlePassDetail pass) => text.Show("UI_AstraPass_Desc");
}

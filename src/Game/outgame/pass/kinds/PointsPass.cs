using Engine;
using static PassService;

/// <summary>The pass of a season. Daily quests give its points.</summary>
sealed class PointsPass : PassKind
{
    public override bool HasPoints => true;
    public override bool HasGauge => true;

    public override void TellSource(Text text, BattlePassDetail pass) => text.Show("UI_BattlePassExpSource_Info");
}

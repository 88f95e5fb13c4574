using Engine;
using static PassService;

/// <summary>Each stage of one chapter is a level. The server counts them.</summary>
class ChapterPass : PassKind
{
    public sealed override bool HasStages => true;

    public override int Reached(BattlePassDetail pass) => Limit(pass.currentLevel, HighestOf(pass));

    public sealed override void TellSource(Text text, BattlePassDetail pass) =>
        text.Show("UI_ReqStageClear_Info", Reached(pass) + 1);
}

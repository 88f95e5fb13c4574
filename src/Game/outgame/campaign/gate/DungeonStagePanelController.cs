using System.Numerics;
using Engine;

/// <summary>
/// The panel in the camp that names the next stage and the highest floor that the player reached there.
/// </summary>
public sealed class DungeonStagePanelController : Component
{
    public required Text stageNameText,
        surviveFloorText;
    public float tweenDuration = 0.3f,
        hiddenOffsetY = -20;

    /// <summary>The panel's height, and the one for a stage where the player has never been.</summary>
    public float height = 172,
        shortHeight = 144;

    Group Group => field ??= Object.Need<Group>();
    Box Box => field ??= Object.Need<Box>();

    public void Show()
    {
        Write();
        Object.IsOn = true;
        Place(0, hiddenOffsetY);
        Move(1, 0, Ease.OutCubic);
    }

    public void Hide()
    {
        if (Object.IsOn)
            Move(0, hiddenOffsetY, Ease.InCubic).OnCompleted(() => Object.IsOn = false);
    }

    public void HideImmediate()
    {
        Game.Tweens.Kill(this);
        Object.IsOn = false;
    }

    /// <summary>The server may open the next stage while the panel still names the one before.</summary>
    protected override void Enabled() => Game.Own<CampaignAnswers>().Told += Write;

    protected override void Disabled() => Game.Own<CampaignAnswers>().Told -= Write;

    void Write()
    {
        (Func<string> name, int best) = NextStage();
        stageNameText.WriteBy(name);
        surviveFloorText.Object.IsOn = best > 0;
        surviveFloorText.WriteBy(() => DungeonEntryUiDataProvider.GetLocalizedMaxSurvivalFloorLine(best));
        Box.size.Y = best > 0 ? height : shortHeight;
    }

    /// <returns>The stage's name, in the language of the moment, and the highest floor reached there.</returns>
    static (Func<string> Name, int Best) NextStage()
    {
        if (DungeonEntryUiDataProvider.TryGetCampaignCampStageDisplay(out string title, out int best))
            return (
                () => DungeonEntryUiDataProvider.TryGetCampaignCampStageDisplay(out string now, out _) ? now : title,
                best
            );
        int next = DungeonEntryUiDataProvider.GetFrontierNormalStageIndex();
        if (
            !DungeonEntryUiDataProvider.TryGetStagePreviewDisplay(
                next,
                out StageType stage,
                out int order,
                out string roman
            )
        )
            stage = DungeonEntryUiDataProvider.GetUpcomingStage();
        return (
            () => DungeonEntryUiDataProvider.GetLocalizedChapterTitleLine(stage, order, roman),
            DungeonEntryUiDataProvider.GetHighestSurviveFloorForStageAtIndex(stage, next)
        );
    }

    Tween Move(float alpha, float offset, Ease ease)
    {
        Game.Tweens.Kill(this);
        float from = Group.alpha,
            place = Box.Shift.Y;
        return Game
            .Tweens.Run(this, tweenDuration, part =>
                Place(float.Lerp(from, alpha, part), float.Lerp(place, offset, part))
            )
            .With(ease)
            .InRealTime();
    }

    void Place(float alpha, float offset)
    {
        Group.alpha = alpha;
        Box.Shift = new Vector2(0, offset);
    }
}

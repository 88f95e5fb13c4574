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
        CampaignStage next = NextStage.InCamp;
        int best = next.BestFloor;
        stageNameText.WriteBy(() => next.Title);
        surviveFloorText.Object.IsOn = best > 0;
        surviveFloorText.Show("UI_MaxSurvivalFloor_Format", best);
        Box.size.Y = best > 0 ? height : shortHeight;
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

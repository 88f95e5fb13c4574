/*
 * Fills one row of the stage list and hands a press on to the callback that the latest Show
 * stored.
 */
using Engine;

/// <summary>One stage: its number, its place, and how strong a hero should be there.</summary>
public sealed class StageListRow : Component
{
    public required Box chosen;

    Action? _onChosen;

    public void Show(int index, bool isChosen, Action onChosen)
    {
        // Without such a stage the row keeps its former content and callback.
        if (StageManager.Instance is not { } stages || !stages.TryGetNormalStageSettingForGlobalIndex(index, out StageSetting? stage)) return;
        (string? key, string fallback) = StageNames.Of(stage.stageType);
        Texts texts = Game.Of<Texts>();
        RowContent content = Object.Get<RowContent>()!; // Each ListRow has one.
        content.title.Value = $"{index + 1}. {(key is null ? fallback : texts.Get(key))}";
        content.below.Show("stages.power", stage.RecommendedCombatPower);
        chosen.Object.IsOn = isChosen;
        _onChosen = onChosen;
    }

    protected override void Created()
    {
        // Subscribed here and not in Show, so that showing the row again replaces the callback
        // instead of adding a second one.
        if (Object.Get<Button>() is { } button) button.Clicked += () => _onChosen?.Invoke();
    }
}

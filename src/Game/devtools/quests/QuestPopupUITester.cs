using Engine;

/// <summary>A key opens and closes the older quest popup, which players don't have.</summary>
public sealed class QuestPopupUITester : Component
{
    protected override void Created() => Game.Of<Input>().Add(this, "older quests", Key.Q).Pressed += Toggle;

    static void Toggle()
    {
        // The title has no popups.
        if (PopupCanvasManager.InstanceOrNone is not { } popups)
            return;
        if (popups.FindPopup<QuestPopupUI>() is { IsOpen: true } open)
            open.Close();
        else
            Popups.Open<QuestPopupUI>();
    }
}

using Engine;

/// <summary>A key opens the older quests, which players don't have, and closes them.</summary>
public sealed class QuestPopupUITester : Component
{
    protected override void Created() => Game.Of<Input>().Add(this, "older quests", Key.Q).Pressed += Toggle;

    static void Toggle()
    {
        if (PopupCanvasManager.Instance.FindPopup<QuestPopupUI>() is { IsOpen: true } open)
            open.Close();
        else
            Popups.Open<QuestPopupUI>();
    }
}

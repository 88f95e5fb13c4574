using Engine;

/// <summary>An aura says nothing to somebody who has never met such an elite.</summary>
static class FirstMeeting
{
    const float ReadingSeconds = 4;

    /// <summary>Once for each kind.</summary>
    /// <returns>False as long as something else is read there.</returns>
    public static bool Tell(EliteVariantType kind)
    {
        if (
            TutorialManager.IsTutorialStage
            || PopupCanvasManager.InstanceOrNone is not { systemMessageUI.IsShowing: false } hub
        )
            return false;
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = $"elite_named_{kind}";
        if (store.GetInt(key) > 0)
            return true;
        store.SetInt(key, 1);
        store.FlushSoon();
        hub.ShowSystemMessage($"elite.{kind}", ReadingSeconds);
        return true;
    }
}

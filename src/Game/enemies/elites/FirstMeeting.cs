using Engine;

/// <summary>An aura says nothing to somebody who has never met such an elite.</summary>
static class FirstMeeting
{
    const float ReadingSeconds = 4;

    /// <summary>Once for each kind.</summary>
    /// <returns>False as long as something else is read there.</returns>
    public static bool Tell(Enemy elite)
    {
        if (
            TutorialManager.IsTutorialStage
            || PopupCanvasManager.InstanceOrNone is not { systemMessageUI.IsShowing: false } hub
        )
            return false;
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = $"elite_named_{elite.EliteVariant}";
        if (store.GetInt(key) > 0)
            return true;
        store.SetInt(key, 1);
        store.FlushSoon();
        Texts texts = Game.Of<Texts>();
        // There may be others around it.
        string name = (elite.enemyData ?? elite.entry) is { } known ? $"{texts.Of(known.displayName)}\n" : "";
        hub.ShowSystemMessage(name + texts.Get($"elite.{elite.EliteVariant}"), ReadingSeconds);
        return true;
    }
}

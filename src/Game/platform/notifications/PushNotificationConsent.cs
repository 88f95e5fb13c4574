using Engine;

/// <summary>Which notices the player wants. The question can come before there is a save to keep the answer.</summary>
public static partial class PushNotificationConsent
{
    const string PendingKey = "push_notice_consent_pending_v1";

    public static void FlushPendingIfAny()
    {
        if (Game.Find<KeyValueStore>() is not { } store || !store.Has(PendingKey) || !SaveLoadDataManager.TryGetInstance(out SaveLoadDataManager? save)) return;
        try
        {
            if (new WireJson().Read<PendingConsent>(store.GetText(PendingKey)) is { } answer)
            {
                (save.Local.isNoticeOn, save.Local.isNightEventNoticeOn) = (answer.marketingAccepted, answer.nightEventChecked);
                save.SaveGame();
            }
            store.Delete(PendingKey);
            store.Flush();
        }
        catch (Exception problem) { Log.Warning($"[PushNotificationConsent] pending flush failed: {problem.GetType().Name}: {problem.Message}"); }
    }

    /// <summary>As it is stored.</summary>
    public sealed class PendingConsent
    {
        public bool marketingAccepted;
        public bool nightEventChecked;
    }
}

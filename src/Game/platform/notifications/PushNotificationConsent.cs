using Engine;

/// <summary>
/// Whether the player wants to hear of the game while he looks at something else. It can be decided before there is a
/// save to keep it.
/// </summary>
public static class PushNotificationConsent
{
    const string PendingKey = "push_notice_consent_pending_v1",
        UserOptOutKey = "push_notice_user_opt_out_v1";
    const int DayBegins = 8,
        DayEnds = 21;

    /// <summary>The player's word is enough: a desktop asks for no permission of its own.</summary>
    public static bool IsDeliveryEnabled =>
        SaveLoadDataManager.Instance.Local.isNoticeOn || SaveLoadDataManager.Instance.Local.isNightEventNoticeOn;

    /// <summary>At night only players who have agreed to that too are told anything.</summary>
    public static bool MayTellNow =>
        IsDeliveryEnabled
        && (
            Game.Current.Clock.GetLocalNow().Hour is >= DayBegins and < DayEnds
            || SaveLoadDataManager.Instance.Local.isNightEventNoticeOn
        );

    /// <summary>The player has switched notices off, and nothing but his own tap brings them back.</summary>
    public static bool HasUserOptedOut => Game.Of<KeyValueStore>().Has(UserOptOutKey);

    public static void ApplySettingsToggle(bool enabled)
    {
        Apply(enabled, enabled && SaveLoadDataManager.Instance.Local.isNightEventNoticeOn);
        Forget(Game.Of<KeyValueStore>());
    }

    /// <summary>Keeps what was ticked beside the terms. A new player has no save yet, so it waits for one.</summary>
    public static void PersistFromTerms(bool marketingAccepted, bool nightEventChecked)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CanSave)
        {
            Apply(marketingAccepted, nightEventChecked);
            Forget(store);
            return;
        }
        store.SetText(
            PendingKey,
            Game.Own<WireJson>()
                .Write(
                    new PendingConsent { marketingAccepted = marketingAccepted, nightEventChecked = nightEventChecked }
                )
        );
        store.Flush();
    }

    public static void FlushPendingIfAny()
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (!store.Has(PendingKey))
            return;
        try
        {
            if (Game.Own<WireJson>().Read<PendingConsent>(store.GetText(PendingKey)) is { } answer)
                Apply(answer.marketingAccepted, answer.nightEventChecked);
            Forget(store);
        }
        catch (Exception problem)
        {
            Log.Warning($"[PushNotificationConsent] pending flush failed: {problem.GetType().Name}: {problem.Message}");
        }
    }

    static void Apply(bool isOn, bool isNightOn)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Local.isNoticeOn = isOn;
        save.Local.isNightEventNoticeOn = isNightOn;
        save.SaveGame();
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (isOn || isNightOn)
            store.Delete(UserOptOutKey);
        else
            store.SetInt(UserOptOutKey, 1);
        store.FlushSoon();
    }

    static void Forget(KeyValueStore store)
    {
        store.Delete(PendingKey);
        store.FlushSoon();
    }

    /// <summary>The answer as it is stored until there is a save.</summary>
    public sealed class PendingConsent
    {
        public bool marketingAccepted;
        public bool nightEventChecked;
    }
}

using Engine;

/// <summary>
/// Whether the player wants notifications while he isn't looking at the game. He may decide before there is a save to
/// keep his answer.
/// </summary>
public static class PushNotificationConsent
{
    const string PendingKey = "push_notice_consent_pending_v1",
        UserOptOutKey = "push_notice_user_opt_out_v1";
    const int DayBegins = 8,
        DayEnds = 21;

    /// <summary>The player's consent is enough, since a desktop asks for no permission of its own.</summary>
    public static bool IsDeliveryEnabled =>
        SaveLoadDataManager.Instance.Local.isNoticeOn || SaveLoadDataManager.Instance.Local.isNightEventNoticeOn;

    /// <summary>
    /// Whether a notification may be shown now. At night only players who have agreed to that too get any.
    /// </summary>
    public static bool MayTellNow =>
        IsDeliveryEnabled
        && (
            Game.Current.Clock.GetLocalNow().Hour is >= DayBegins and < DayEnds
            || SaveLoadDataManager.Instance.Local.isNightEventNoticeOn
        );

    /// <summary>
    /// Whether the player has switched notifications off. Then only he himself can switch them on again.
    /// </summary>
    public static bool HasUserOptedOut => Game.Of<KeyValueStore>().Has(UserOptOutKey);

    public static void ApplySettingsToggle(bool enabled)
    {
        Apply(enabled, enabled && SaveLoadDataManager.Instance.Local.isNightEventNoticeOn);
        Forget(Game.Of<KeyValueStore>());
    }

    /// <summary>
    /// Keeps what the player has ticked on the page with the terms. For a new player there is no save yet, so his
    /// answer waits for one.
    /// </summary>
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

using System.Globalization;
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>When a guest is reminded that his heroes live on this device alone.</summary>
public enum GuestLinkPromptTrigger
{
    TutorialCompleted = 0,
    FirstBossCleared = 1,
    AppRestartedAsGuest = 2,
    ProgressMilestone = 3,
    RestoredAnonymousWithProgress = 4,
}

/// <summary>Invites a guest to keep his account: once for each occasion, and once a day at most.</summary>
public sealed class GuestLinkPromptController : PopupUI
{
    const string Seen = "m8.guestLinkPromptSeen.",
        LastShown = "m8.guestLinkPromptLastUtcTicks";

    static readonly TimeSpan _rest = TimeSpan.FromHours(24);

    public required Button linkButton,
        dismissButton;

    public override Button? WayBackForKeys => dismissButton;

    /// <summary>False when the invitation isn't shown.</summary>
    public static bool TryShow(GuestLinkPromptTrigger trigger)
    {
        if (!BackendFeatureFlags.UseGuestLinkPrompt || !BackendFeatureFlags.UseAccountLinking)
            return false;
        return AuthRuntimeContext.Instance.IsGuest
            && AuthRuntimeContext.Uid is { Length: > 0 } uid
            && TryShow(trigger, uid);
    }

    /// <summary>Shows it by the rules for occasions and times alone, even if the release has switched it off.</summary>
    public static bool TryShow(GuestLinkPromptTrigger trigger, string uid)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        DateTimeOffset now = Game.Current.Clock.GetUtcNow();
        string seen = $"{Seen}{trigger}_{uid}",
            last = $"{LastShown}_{uid}";
        // 0 when none was ever shown.
        _ = long.TryParse(store.GetText(last), CultureInfo.InvariantCulture, out long shownAt);
        bool isResting = shownAt > 0 && now.UtcTicks - shownAt < _rest.Ticks;
        if (isResting || store.GetInt(seen) != 0)
            return false;
        store.SetInt(seen, 1);
        store.SetText(last, now.UtcTicks.ToString(CultureInfo.InvariantCulture));
        store.Flush();
        Popups.Open<GuestLinkPromptController>();
        return true;
    }

    protected override void Created()
    {
        base.Created();
        dismissButton.Clicked += Close;
        linkButton.Clicked += () =>
        {
            Close();
            LinkAccountPopupController.RequestLink();
        };
    }
}

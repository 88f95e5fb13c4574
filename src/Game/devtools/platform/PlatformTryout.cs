using Engine;
using OutGame.Auth;
using OutGame.Platform;

/// <summary>
/// In the camp of the real game: plays the part of a platform that is told of the player's achievements, and shows each
/// of them on the screen.
/// </summary>
public sealed class PlatformTryout : Tryout
{
    readonly ScriptedPlayGames _platform = new();
    int _shown;

    protected override void Created()
    {
        Game.Add<IPlayGames>(_platform);
        Game.Add(Game.Of<Content>().Get<PlatformEngagementSettings>("tryout"));
        On("achieve", Key.A, Achieve);
        On("signOut", Key.O, () => _platform.Errors.Enqueue("signed_out"));
        On("signIn", Key.I, static () => PlatformEngagementBridge.TryConnectGooglePlayGamesFromUserAction());
    }

    protected override void Update()
    {
        if (_shown < _platform.Unlocked.Count)
            PopupCanvasManager.Instance.ShowSystemMessageType2(
                _platform.Unlocked[_shown++],
                SystemMessages.ShortSeconds
            );
    }

    /// <summary>Acts as if the server had said that all achievements are reached.</summary>
    static void Achieve()
    {
        AchievementStateResponse state = new() { ok = true };
        foreach (PlatformAchievementMapping row in Game.Of<PlatformEngagementSettings>().achievements)
        {
            int trigger = (int)row.Trigger!; // Checked before the bridge is made.
            AchievementDefinitionEntryFb? entry = state.definitionEntries.Find(one => one.triggerType == trigger);
            if (entry is null)
            {
                entry = new() { triggerType = trigger };
                state.definitionEntries.Add(entry);
                state.progressEntries.Add(new() { triggerType = trigger, progress = 1 });
            }
            entry.tiers.Add(new() { tierOrder = row.tierOrder, targetValue = 1 });
        }
        PlatformEngagementBridge.ObserveServerState(AuthRuntimeContext.Uid, state);
    }
}

using System.Collections;
using Engine;

/// <summary>
/// Notes that players read only once: what the money is for that a hero has found, what he has bought, what a new foe
/// can do, and what a wound does. One comes after the other, as soon as nothing else is read, and never over a place
/// where somebody fights. What is told of a fight comes at once.
/// </summary>
public sealed class FirstNotes
{
    const float ReadingSeconds = 7,
        HurriedSeconds = 4,
        LeastSeconds = 3,
        QuietSeconds = 1.5f,
        LookSeconds = 0.1f;

    readonly List<Note> _untold = [];

    /// <summary>Whether no other words are seen, since nobody reads two things at once.</summary>
    public static bool IsNothingRead =>
        PopupCanvasManager.InstanceOrNone
            is {
                messages: { systemMessageUI.IsShowing: false, systemMessageUIType2.IsShowing: false },
                banners.blessingUnlockBanner.IsActive: false
            }
        && WorldSpaceCanvasRoot.InstanceOrNone is not { HasActiveSpeechBubble: true }
        && Game.Current.Scenes.Find<InGameMessageView>() is null
        && Game.Current.Scenes.Find<NumberNames>() is not { label.Object.IsOn: true }
        && !IsNoteShown;

    static bool IsNoteShown => Game.Current.Scenes.Find<BattlePanelController>() is { firstNote.IsActive: true };

    public void Tell(Item money)
    {
        if (RewardUses.IsUntold(money))
            Add(new(RewardUses.KeyOf(money), () => RewardUses.WriteNamed(money), () => RewardUses.Keep(money)));
    }

    /// <summary>Tells a note of something else than money, once nobody fights.</summary>
    public void Tell(string key, Func<string> write) => Add(new(key, write, () => RewardUses.Shown[key] = 1));

    /// <summary>Tells a note in the middle of a fight, while others wait until it is over.</summary>
    /// <returns>False when it was told before, is told already, or can't be read now.</returns>
    public bool TellInFight(string key, string words) =>
        Add(new(key, () => words, () => RewardUses.Shown[key] = 1, IsOfFight: true));

    bool Add(Note note)
    {
        if (TutorialManager.IsTutorialStage || !note.IsUntold || _untold.Exists(other => other.Key == note.Key))
            return false;
        _untold.Add(note);
        if (_untold.Count == 1)
            ItemManager.Instance.Run(Co_Tell());
        return note.HasPlace;
    }

    IEnumerator Co_Tell()
    {
        while (_untold.Count > 0)
        {
            float quiet = 0;
            while (quiet < QuietSeconds)
            {
                yield return Wait.RealSeconds(LookSeconds);
                if (_untold.Exists(IsUrgent) && !IsNoteShown)
                    break;
                quiet = _untold.Exists(HasPlace) && IsNothingRead ? quiet + LookSeconds : 0;
            }
            // Those that wait for the end of a fight don't hold up the ones that are of it.
            Note note = _untold.Find(IsUrgent) ?? _untold.First(HasPlace);
            // A result may have told the same meanwhile.
            if (note.IsUntold && Game.Current.Scenes.Find<BattlePanelController>() is { } panel)
            {
                Clock clock = Game.Current.Clock;
                double from = clock.RealTime;
                panel.ShowFirstNote(note.Write());
                yield return Wait.While(() => !clock.IsRealOver(from + SecondsFor(note)) && note.HasPlace);
                if (panel.IsAlive)
                    panel.ShowFirstNote(null);
                // A note that had to go before it could be read comes again.
                if (!clock.IsRealOver(from + LeastSeconds))
                    continue;
                note.Keep();
            }
            _untold.Remove(note);
        }
    }

    /// <summary>Shorter while something else of the fight is to be told.</summary>
    float SecondsFor(Note read) =>
        _untold.Exists(other => other != read && IsUrgent(other)) ? HurriedSeconds : ReadingSeconds;

    static bool HasPlace(Note note) => note.HasPlace;

    /// <summary>Whoever reads of a foe only after its blow has learnt it the hard way.</summary>
    static bool IsUrgent(Note note) => note is { IsOfFight: true, HasPlace: true };

    sealed record Note(string Key, Func<string> Write, Action Keep, bool IsOfFight = false)
    {
        public bool IsUntold => !RewardUses.Shown.ContainsKey(Key);

        public bool HasPlace
        {
            get
            {
                GameManager game = GameManager.Instance;
                if (game.CurrentState != GameManager.GameState.InRun || game.InGamePlayPauseCheck())
                    return false;
                return IsOfFight || game.CurrentRoom is not { HasLivingEnemies: true };
            }
        }
    }
}

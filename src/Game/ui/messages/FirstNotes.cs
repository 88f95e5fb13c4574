using System.Collections;
using Engine;

/// <summary>
/// Notes that are shown to each player only once: what a kind of money is for that the hero has just found, what he has
/// bought, what a new enemy can do, what a wound does. They come one after the other, when no other message is shown
/// and nobody is fighting. Only notes about a fight are shown in it, and at once.
/// These end with their room, and come again when he meets the same in another one. News, such as the end of a curse,
/// may come again.
/// </summary>
public sealed class FirstNotes
{
    const float ReadingSeconds = 7,
        HurriedSeconds = 4,
        LeastSeconds = 3,
        NameSeconds = 2.5f,
        QuietSeconds = 1.5f,
        LookSeconds = 0.1f,
        NewsSeconds = 15;

    readonly List<Note> _untold = [];
    Note? _read;
    Routine? _telling;

    /// <summary>Whether no message of any kind is shown, since nobody reads two at once.</summary>
    public static bool IsNothingRead =>
        PopupCanvasManager.InstanceOrNone
            is {
                messages: { systemMessageUI.IsShowing: false, systemMessageUIType2.IsShowing: false },
                banners: { blessingUnlockBanner.IsActive: false, AreRead: false }
            }
        && WorldSpaceCanvasRoot.InstanceOrNone is not { HasActiveSpeechBubble: true }
        && Game.Current.Scenes.Find<InGameMessageView>() is null
        && Game.Current.Scenes.Find<NumberNames>() is not { label.Object.IsOn: true }
        && !IsNoteShown;

    static bool IsNoteShown => Game.Current.Scenes.Find<BattlePanelController>() is { firstNote.IsActive: true };

    public void Tell(Item money)
    {
        if (RewardUses.IsUntold(money))
            Add(
                new(RewardUses.KeyOf(money), () => RewardUses.WriteNamed(money), () => RewardUses.Keep(money))
                {
                    Money = money,
                }
            );
    }

    /// <summary>Whether the player is just reading what that money is for.</summary>
    public bool IsTelling(Item money) => _read?.Money == money;

    /// <summary>Shows a note about something else than money, once nobody is fighting.</summary>
    /// <param name="isTrue">Asked until it is shown. It may have to wait so long that it is wrong by then.</param>
    public void Tell(string key, Func<string> write, Func<bool> isTrue) =>
        Add(new(key, write, () => ToldBefore.Keep(key)) { IsTrue = isTrue });

    /// <summary>Shows a note in the middle of a fight, while others wait until it is over.</summary>
    /// <param name="write">Null for the text of that key.</param>
    /// <param name="named">A foe whose name is seen over him when the note comes.</param>
    /// <param name="alsoInLessons">Lessons have words of their own, so most notes wait for the first run.</param>
    /// <returns>False when it was shown before, is already waiting to be, or can't be read now.</returns>
    public bool TellInFight(string key, Func<string>? write = null, Enemy? named = null, bool alsoInLessons = false) =>
        Add(
            new(key, write ?? (() => Game.Of<Texts>().Get(key)), () => ToldBefore.Keep(key), IsOfFight: true)
            {
                Named = named,
            },
            alsoInLessons
        );

    /// <summary>
    /// Shows news in the middle of a fight, however often the player has read the same. They are soon too old to be
    /// told.
    /// </summary>
    public void TellNews(string words) =>
        Add(new(words, () => words, static () => { }, IsOfFight: true, Game.Current.Clock.RealTime + NewsSeconds));

    bool Add(Note note, bool alsoInLessons = false)
    {
        if (
            TutorialManager.IsTutorialStage && !alsoInLessons
            || !note.IsUntold
            || _untold.Exists(other => other.Key == note.Key)
        )
            return false;
        _untold.Add(note);
        if (_telling is not { HasEnded: false })
            _telling = ItemManager.Instance.Run(Co_Tell());
        return note.HasPlace;
    }

    IEnumerator Co_Tell()
    {
        while (_untold.Count > 0)
        {
            yield return Co_WaitForTurn();
            if (_untold.Count == 0)
                yield break;
            // Notes about the fight come before those that have waited for its end.
            Note note = _untold.Find(IsUrgent) ?? _untold.First(HasPlace);
            // The result of a run may have told the same meanwhile.
            if (!note.IsUntold || Game.Current.Scenes.Find<BattlePanelController>() is not { } panel)
            {
                _untold.Remove(note);
                continue;
            }
            Clock clock = Game.Current.Clock;
            double from = clock.RealTime;
            _read = note;
            try
            {
                panel.ShowFirstNote(note.Write());
                ItemManager.Instance.Run(Co_Name(note.Named));
                yield return Wait.While(() => !clock.IsRealOver(from + SecondsFor(note)) && note.HasPlace);
            }
            finally
            {
                _read = null;
            }
            if (panel.IsAlive)
                panel.ShowFirstNote(null);
            // A note that had to go before it could be read comes again, but not after each of many short fights.
            note.ReadSeconds += clock.RealTime - from;
            if (note.ReadSeconds < LeastSeconds)
                continue;
            note.Keep();
            _untold.Remove(note);
        }
    }

    /// <summary>Ends at once for a note about the fight, and else after a while without any other message.</summary>
    IEnumerator Co_WaitForTurn()
    {
        float quiet = 0;
        while (quiet < QuietSeconds && _untold.Count > 0)
        {
            yield return Wait.RealSeconds(LookSeconds);
            _untold.RemoveAll(static note => note.IsOver);
            if (_untold.Exists(IsUrgent))
                yield break;
            quiet = _untold.Exists(HasPlace) && IsNothingRead ? quiet + LookSeconds : 0;
        }
    }

    /// <summary>Shorter while another note about the fight waits.</summary>
    float SecondsFor(Note read) =>
        _untold.Exists(other => other != read && IsUrgent(other)) ? HurriedSeconds : ReadingSeconds;

    /// <summary>Shows a foe's name over him, but not for long, since it lies over the fight.</summary>
    static IEnumerator Co_Name(Ref<Enemy> meant)
    {
        if (meant.Now is not { KnownAs.displayName: var name } foe)
            yield break;
        InGameMessageManager messages = InGameMessageManager.Instance;
        messages.ShowPersistentMessage(Game.Of<Texts>().Of(name), foe.Object);
        // The name of the place may lie over it.
        yield return Wait.While(static () =>
            TransitionCanvasManager.InstanceOrNone is { IsStageAnnouncementVisible: true }
        );
        yield return Wait.Seconds(NameSeconds);
        if (meant.Now is { } alive)
            messages.HidePersistentMessage(alive.Object);
    }

    static bool HasPlace(Note note) => note.HasPlace;

    /// <summary>A note about the fight that can be read now. After the enemy's blow it would come too late.</summary>
    static bool IsUrgent(Note note) => note is { IsOfFight: true, HasPlace: true };

    sealed record Note(
        string Key,
        Func<string> Write,
        Action Keep,
        bool IsOfFight = false,
        double Until = double.PositiveInfinity
    )
    {
        readonly RoomController? _room = GameManager.Instance.CurrentRoom;

        /// <summary>For how long it was shown so far, all times together.</summary>
        public double ReadSeconds { get; set; }

        public Func<bool> IsTrue { get; init; } = static () => true;

        public Item? Money { get; init; }

        /// <summary>He may have fallen by now.</summary>
        public Ref<Enemy> Named { get; init; }

        /// <summary>It tells of a fight in a room that the hero has left, or of what is no longer so.</summary>
        public bool IsOver => IsOfFight && GameManager.Instance.CurrentRoom != _room || !IsTrue();

        public bool IsUntold => !ToldBefore.Has(Key) && !Game.Current.Clock.IsRealOver(Until);

        /// <summary>Whether the note can be read now without being in the way of a fight.</summary>
        public bool HasPlace
        {
            get
            {
                GameManager game = GameManager.Instance;
                if (
                    game.CurrentState is not (GameManager.GameState.InRun or GameManager.GameState.Tutorial)
                    || game.InGamePlayPauseCheck()
                    || IsOver
                )
                    return false;
                return IsOfFight || game.CurrentRoom is not { HasLivingEnemies: true };
            }
        }
    }
}

using System.Collections;
using Audio.BGM;
using Engine;

/// <summary>
/// The story that a new player sees first, and the choice of his hero. It ends in the dark, where the first lesson
/// begins.
/// </summary>
public sealed class FirstOpening : Component
{
    /// <summary>Only made when they are shown, since most players never see them.</summary>
    public required Template firstRunOpeningRoot,
        firstCharacterSelectRoot;
    public float firstRunOpeningClickBlockSeconds = 3,
        firstRunOpeningTransitionSeconds = 1,
        firstRunOpeningFadeOutSeconds = 1,
        openingSkipFloatingPopupFadeSeconds = 0.5f;
    public float firstCharacterSelectFadeInSeconds = 0.5f;

    /// <summary>
    /// Where the music goes on after the film was skipped, in seconds. That is where it would be at the end of the
    /// film.
    /// </summary>
    public float firstRunOpeningSkipBgmSeekTime = 52;

    const float BreathSeconds = 0.5f,
        LeaveSeconds = 1;

    SceneObject? _opening;
    bool _hasFilmEnded,
        _isLeftOut;

    public bool IsPlaying { get; private set; }

    /// <summary>True while the story is still to come.</summary>
    public bool IsPending => !HasPlayed && !_isLeftOut && IsForThisPlayer;
    public bool HasPlayed { get; private set; }
    public bool WasSkipped { get; private set; }
    public FirstCharacterSelectPopupController? Choice { get; private set; }

    TransitionCanvasManager Covers => field ??= Object.Need<TransitionCanvasManager>();

    static bool IsForThisPlayer =>
        SaveLoadDataManager.Instance is { IsInitialized: true, Server.tutorialDone: false, CurrentStage: var stage }
        && (stage == StageType.Tutorial || TutorialManager.Instance.IsTutorialActive);

    /// <summary>False when it was played before, or isn't for this player.</summary>
    public bool TryPlay()
    {
        if (!IsPending)
            return false;
        (IsPlaying, HasPlayed) = (true, true);
        Covers.IsDarkEmpty = true;
        Covers.Activate();
        Run(Co_PlaySafe());
        return true;
    }

    /// <summary>Leaves out the story, for developers and tests that only want the lessons.</summary>
    public void LeaveOut() => _isLeftOut = true;

    public void EndFilm() => _hasFilmEnded = true;

    /// <summary>Plays the story. Whatever goes wrong, it ends in the dark, and sounds and buttons work again.</summary>
    IEnumerator Co_PlaySafe()
    {
        SoundManager.Instance.SetSfxSuppressed(true);
        FixedCanvasManager.Instance.SetInputActive(false);
        try
        {
            yield return Routine.Guarded(Co_Play(), static problem =>
                Log.Error("[opening] the story could not be told", problem)
            );
        }
        finally
        {
            Covers.EnsureFadeCover();
            _opening?.Destroy();
            Choice?.Object.Destroy();
            _opening = null;
            Choice = null;
            IsPlaying = false;
            SoundManager.Instance.SetSfxSuppressed(false);
            FixedCanvasManager.InstanceOrNone?.SetInputActive(true);
        }
    }

    IEnumerator Co_Play()
    {
        Bgm.Raise(BgmEvent.EnterTutorial);
        SceneObject opening = _opening = Lay(firstRunOpeningRoot);
        OpeningFilm film = opening.Need<OpeningFilm>();
        film.Play();
        yield return film.veil.Co_Fade(1, 0, firstRunOpeningTransitionSeconds);
        yield return Wait.RealSeconds(firstRunOpeningClickBlockSeconds);
        film.Run(film.skip.Co_Fade(0, 1, openingSkipFloatingPopupFadeSeconds));
        using (var press = new AnyPress())
        {
            while (!_hasFilmEnded && !press.IsThere)
                yield return null;
            WasSkipped = !_hasFilmEnded;
        }
        if (WasSkipped)
            Bgm.FadeOut(firstRunOpeningFadeOutSeconds);
        // The film goes on until it is dark.
        yield return film.veil.Co_Fade(0, 1, WasSkipped ? BreathSeconds : 0);
        opening.Destroy();
        Covers.EnsureFadeCover();
        if (!WasSkipped)
            yield return Wait.RealSeconds(BreathSeconds);
        yield return Co_ChooseFirstHero();
    }

    IEnumerator Co_ChooseFirstHero()
    {
        SceneObject root = Lay(firstCharacterSelectRoot);
        FirstCharacterSelectPopupController choice = Choice = root.Need<FirstCharacterSelectPopupController>();
        choice.Open(GameManager.Instance.currentPlayerType == PlayerType.Mage ? PlayerType.Mage : PlayerType.Warrior);
        // This canvas also holds the dark cover, which would hide the choice.
        choice.rootCanvas.order = TransitionCanvasManager.FrontOrder + 1;
        SaveLoadDataManager.Instance.Local.initialCharacterSelected = false;
        if (WasSkipped)
        {
            Bgm.SeekTime(firstRunOpeningSkipBgmSeekTime);
            Bgm.FadeIn(1, firstCharacterSelectFadeInSeconds);
        }
        Group seen = root.Need<Group>();
        Routine story = choice.Run(choice.RunOpeningSequence());
        yield return seen.Co_Fade(0, 1, firstCharacterSelectFadeInSeconds);
        while (!story.HasEnded)
            yield return null;
        yield return seen.Co_Fade(1, 0, LeaveSeconds);
        choice.Close();
    }

    /// <summary>Puts the new object in front of everything else on this canvas.</summary>
    SceneObject Lay(Template template)
    {
        SceneObject made = template.Make().Object;
        made.SetParent(Object);
        made.Place = int.MaxValue;
        return made;
    }
}

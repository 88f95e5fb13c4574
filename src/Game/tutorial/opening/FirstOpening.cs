using System.Collections;
using Audio.BGM;
using Engine;

/// <summary>
/// The story that a new player sees first, and the choice of his hero. It ends in the dark, where the first lesson
/// begins.
/// </summary>
public sealed class FirstOpening : Component
{
    /// <summary>Made when they are shown: most players never see them.</summary>
    public Template? firstRunOpeningRoot,
        firstCharacterSelectRoot;
    public float firstRunOpeningClickBlockSeconds = 3,
        firstRunOpeningTransitionSeconds = 1,
        firstRunOpeningFadeOutSeconds = 1,
        openingSkipFloatingPopupFadeSeconds = 0.5f;
    public float firstCharacterSelectFadeInSeconds = 0.5f;

    /// <summary>The second of the music at which the film would end.</summary>
    public float firstRunOpeningSkipBgmSeekTime = 52;

    const float BreathSeconds = 0.5f,
        LeaveSeconds = 1;

    SceneObject? _opening,
        _firstChoice;
    bool _hasPlayed,
        _hasFilmEnded;

    public bool IsPlaying { get; private set; }

    /// <summary>True while the story is still to come. It never comes without its pictures.</summary>
    public bool IsPending => !_hasPlayed && firstRunOpeningRoot is not null && IsForThisPlayer;
    public bool HasPlayed => _hasPlayed;
    public bool WasSkipped { get; private set; }
    public FirstCharacterSelectPopupController? Choice =>
        _firstChoice is { IsAlive: true } choice ? choice.Get<FirstCharacterSelectPopupController>() : null;

    TransitionCanvasManager Covers => field ??= Object.Need<TransitionCanvasManager>();

    static bool IsForThisPlayer =>
        SaveLoadDataManager.Instance is { IsInitialized: true, Server.tutorialDone: false, CurrentStage: var stage }
        && (stage == StageType.Tutorial || TutorialManager.Instance.IsTutorialActive);

    /// <summary>False when it was played before, or isn't for this player.</summary>
    public bool TryPlay(TransitionType uncoverType)
    {
        if (!IsPending)
            return false;
        (IsPlaying, _hasPlayed) = (true, true);
        Covers.IsDarkEmpty = true;
        Covers.Activate();
        Run(Co_PlaySafe(uncoverType));
        return true;
    }

    /// <summary>Leaves out what is still to come, for developers and tests who want the lessons alone.</summary>
    public void LeaveOut() => firstRunOpeningRoot = firstCharacterSelectRoot = null;

    public void EndFilm() => _hasFilmEnded = true;

    /// <summary>Plays the story. Whatever goes wrong, it ends in the dark, and sounds and buttons work again.</summary>
    IEnumerator Co_PlaySafe(TransitionType uncoverType)
    {
        SoundManager.Instance.SetSfxSuppressed(true);
        FixedCanvasManager.InstanceOrNone?.SetInputActive(false);
        try
        {
            yield return Routine.Guarded(Co_Play(uncoverType), static problem =>
                Log.Error("[opening] the story could not be told", problem)
            );
        }
        finally
        {
            Covers.EnsureFadeCover();
            _opening?.Destroy();
            _firstChoice?.Destroy();
            _opening = null;
            _firstChoice = null;
            IsPlaying = false;
            SoundManager.Instance.SetSfxSuppressed(false);
            FixedCanvasManager.InstanceOrNone?.SetInputActive(true);
        }
    }

    IEnumerator Co_Play(TransitionType uncoverType)
    {
        Bgm.Raise(BgmEvent.EnterTutorial);
        _hasFilmEnded = false;
        SceneObject opening = _opening = firstRunOpeningRoot!.Make().Object; // Pending only with one.
        opening.SetParent(Object);
        opening.Place = int.MaxValue;
        OpeningFilm? film = opening.GetInChildren<OpeningFilm>(alsoInactive: true);
        film?.Play();
        yield return film?.veil.Co_Fade(1, 0, firstRunOpeningTransitionSeconds);
        yield return Wait.RealSeconds(Math.Max(0, firstRunOpeningClickBlockSeconds));
        if (film is not null)
            film.Run(film.skip.Co_Fade(0, 1, openingSkipFloatingPopupFadeSeconds));
        using (var press = new AnyPress())
        {
            while (!_hasFilmEnded && !press.IsThere && film is not null)
                yield return null;
            WasSkipped = !_hasFilmEnded && press.IsThere;
        }
        if (WasSkipped)
            Bgm.FadeOut(firstRunOpeningFadeOutSeconds);
        // The film goes on until it is dark.
        yield return film?.veil.Co_Fade(0, 1, WasSkipped ? BreathSeconds : 0);
        opening.Destroy();
        Covers.EnsureFadeCover();
        if (firstCharacterSelectRoot is null)
            yield break;
        if (!WasSkipped)
            yield return Wait.RealSeconds(BreathSeconds);
        yield return Co_ChooseFirstHero(firstCharacterSelectRoot, uncoverType);
    }

    IEnumerator Co_ChooseFirstHero(Template template, TransitionType uncoverType)
    {
        SceneObject root = _firstChoice = template.Make().Object;
        root.SetParent(Object);
        root.Place = int.MaxValue;
        FirstCharacterSelectPopupController choice = root.Need<FirstCharacterSelectPopupController>();
        choice.Open(GameManager.Instance.currentPlayerType == PlayerType.Mage ? PlayerType.Mage : PlayerType.Warrior);
        // The cover lies on this canvas, too.
        choice.rootCanvas.order = TransitionCanvasManager.FrontOrder + 1;
        SaveLoadDataManager.Instance.Local.initialCharacterSelected = false;
        if (WasSkipped)
        {
            Bgm.SeekTime(firstRunOpeningSkipBgmSeekTime);
            Bgm.FadeIn(1, firstCharacterSelectFadeInSeconds);
        }
        CoverImage? cover = Covers.GetTransitionEffect(uncoverType)?.image;
        if (cover is not null)
            cover.Catches = false;
        Group? seen = root.Get<Group>();
        Routine story = choice.Run(choice.RunOpeningSequence());
        yield return seen?.Co_Fade(0, 1, firstCharacterSelectFadeInSeconds);
        while (!story.HasEnded)
            yield return null;
        if (cover is not null)
            cover.Catches = true;
        yield return seen?.Co_Fade(1, 0, LeaveSeconds);
        choice.Close();
    }
}

using System.Collections;
using Engine;

/// <summary>
/// What happens when the camp stands and the hero is in it: everything new is shown once, one thing after the other. He is held
/// for it, and for nothing else.
/// </summary>
public sealed class CampArrival(GameManager game)
{
    bool _isUnderWay, _waitsForReveal;

    /// <summary>For the next arrival only: no gift opens by itself, and no notice.</summary>
    public bool SuppressesGift { get; set; }

    /// <summary>For the next arrival only.</summary>
    public bool SuppressesNotice { get; set; }

    public InputHold Hold { get; } = new(game);

    bool CanBegin => SaveLoadDataManager.Instance is { CurrentStage: StageType.Camp, IsCampTutorialDone: true, IsCampWakeUpTutorialDone: true };

    /// <summary>Called when a camp is built and the hero stands in its lobby.</summary>
    public void CampStands()
    {
        if (CanBegin) game.Run(Co_CampEntrySequence());
    }

    /// <summary>The first camp of a game is seen late; until then nothing begins.</summary>
    public void WaitForReveal() => _waitsForReveal = true;
    public void Reveal() => _waitsForReveal = false;

    /// <summary>Nothing of it belongs to another scene.</summary>
    public void Forget()
    {
        _waitsForReveal = SuppressesGift = SuppressesNotice = false;
        Hold.Drop();
    }

    internal void WaitForLesson(bool isWaiting)
    {
        if (isWaiting) game.SetCampEntryPhase(GameManager.CampEntryPhase.TutorialWait);
        else if (game.CurrentCampEntryPhase == GameManager.CampEntryPhase.TutorialWait) game.SetCampEntryPhase(GameManager.CampEntryPhase.None);
    }

    /// <summary>The hero goes before everything was shown.</summary>
    internal void Cancel() => Hold.Drop();

    IEnumerator Co_CampEntrySequence()
    {
        game.SetCampEntryPhase(GameManager.CampEntryPhase.MapBuild);
        int hold = Hold.Take();
        bool showsGift = !SuppressesGift, showsNotice = !SuppressesGift && !SuppressesNotice;
        SuppressesGift = SuppressesNotice = false;
        try
        {
            while (_waitsForReveal) yield return null;
            // The steps of another camp, which was built just before, serve this one too.
            if (!_isUnderWay && hold == Hold.Generation && CanBegin) yield return Co_CampEntrySequenceCore(showsGift, showsNotice);
            while (_isUnderWay) yield return null;
        }
        finally
        {
            // The steps let him go. Whatever went wrong there, he can walk now.
            if (hold == Hold.Generation && Hold.IsHeld) Hold.Drop();
        }
    }

    IEnumerator Co_CampEntrySequenceCore(bool showsGift, bool showsNotice)
    {
        _isUnderWay = true;
        try
        {
            CampArrivalFlowManager queue = CampArrivalFlowManager.EnsureExists();
            queue.Enqueue(CampArrivalFlowManager.Step.Notice, Co_CampEntryReleaseInputStep);
            while (!queue.IsIdle) yield return null;
        }
        finally { _isUnderWay = false; }
    }

    IEnumerator Co_CampEntryReleaseInputStep()
    {
        Hold.Release();
        yield break;
    }
}

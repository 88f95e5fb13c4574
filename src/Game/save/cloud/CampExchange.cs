using System.Collections;
using Engine;
using OutGame.Auth;

/// <summary>
/// Puts another save in the place of the one that is played: only in the camp, behind a cover, and with a game that
/// begins anew. Nothing of the one before can be left in it then.
/// </summary>
sealed class CampExchange(GameCloudSaveAdapter adapter)
{
    const float LongestCoverSeconds = 5;

    Routine? _waiting;
    bool _hasAnswer;

    /// <summary>Only a game that begins anew takes the cover away, and it asks for everything itself.</summary>
    bool _isCovering;

    public bool IsUnderWay => _waiting is { HasEnded: false };

    /// <summary>
    /// The player does nothing that he would be torn from, and what he is clicking opens first. What he is asked about
    /// his old run comes with the new game again.
    /// </summary>
    static bool IsAtRest =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && GameManager.Instance.ActivePlayer is not null
        && !GameManager.Instance.onTransition
        && !GameManager.Instance.IsCharacterPracticeActive
        && !TransitionCanvasManager.Instance.IsCovered
        && UIManager.Instance.CurrentOpenPopup is null or ContinuePopup
        && !TutorialManager.Instance.IsRunningSequence
        && !Game.Current.Screens.IsPressed;

    /// <summary>The camp stands behind the cover of a game that begins, and nobody has seen it yet.</summary>
    static bool IsUnseen =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && GameManager.Instance.ActivePlayer is not null
        && GameManager.Instance.Arrival.WaitsForReveal;

    public void Begin(PulledSave pulled, PullDecision decision) => Begin(() => pulled.Carry(decision), hasAnswer: true);

    /// <summary>The game begins anew with the same save, which has grown.</summary>
    public void BeginAnew() =>
        Begin(
            static () => SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true),
            hasAnswer: false
        );

    /// <summary>A newer one is on its way. What the save has by now stays in it, and its camp still comes.</summary>
    public void ForgetAnswer()
    {
        if (_hasAnswer && !_isCovering)
            _waiting?.Stop();
    }

    void Begin(Action carry, bool hasAnswer)
    {
        if (_isCovering)
            return;
        _waiting?.Stop();
        _waiting = adapter.Run(Co_Exchange(carry));
        _hasAnswer = hasAnswer;
    }

    IEnumerator Co_Exchange(Action carry)
    {
        bool wasInRun = false;
        while (!IsAtRest && !IsUnseen)
        {
            wasInRun |= GameManager.Instance.CurrentState == GameManager.GameState.InRun;
            yield return null;
        }
        // What he has won there is in no answer from before.
        if (wasInRun)
        {
            adapter.PullAgain();
            yield break;
        }
        _isCovering = true;
        GameManager.Instance.onTransition = true;
        if (!IsUnseen)
        {
            // He would wonder why another camp stands there.
            Game.Own<AccountPassage>().Message ??= Game.Of<Texts>().Get("save.followed");
            bool isCovered = false;
            TransitionCanvasManager.Instance.Cover(TransitionType.Circle, onCovered: () => isCovered = true);
            yield return Wait.While(() => !isCovered, LongestCoverSeconds);
        }
        carry();
        // What this game still does until it ends belongs to the old save.
        SaveLoadDataManager.Instance.SetAutoCommitSuppressed(true);
        adapter.Game.Application.Restart(GameSceneBootstrapper.Scene);
    }
}

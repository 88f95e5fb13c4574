/*
 * Turns the karma cards saved with the run into display data and shows them in a row that shares
 * its popup with the board. Open loads the cards, picks the page and fills the row. From then
 * until OnPopupClosed, progress of the curses loads the data again. Of equal records the first one
 * counts, so its remaining floors are shown.
 */
using Engine;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// The cards that the run has taken, beside its board: what each gives, and how long it still costs something.
/// </summary>
public sealed class KarmaInventoryPopupController : Component
{
    const string PurifiedTextKey = "UI_Purified_Text";

    public required KarmaChoiceUIController row;
    public required Template card;

    /// <summary>Board and cards. Without cards the player sees only the board.</summary>
    public required Tabs pages;
    public required SceneObject board,
        cards;

    protected override void Created() => pages.Chosen += Show;

    protected override void Disabled() => OnPopupClosed();

    public void Open(bool isInFront = false)
    {
        // Unsubscribes first, so that opening twice in a row doesn't leave Refresh subscribed
        // twice.
        OnPopupClosed();
        KarmaManager.Instance.OnNegativeProgressChanged += Refresh;
        List<KarmaChoiceData> taken = LoadData();
        pages.Object.IsOn = taken.Count > 0;
        // Page 1 holds the cards, page 0 the board, which also opens when there are no cards to
        // show.
        pages.Choose(isInFront && taken.Count > 0 ? 1 : 0);
        row.ReserveCards(taken.Count, card);
        // Starts at the middle card: index 2 of 5, and also of 4.
        row.ShowChoices(taken, front: taken.Count / 2);
    }

    public void OnPopupClosed()
    {
        KarmaManager.Instance.OnNegativeProgressChanged -= Refresh;
        row.HoldStill();
    }

    void Show(int page) => (board.IsOn, cards.IsOn) = (page == 0, page == 1);

    void Refresh() => row.Rebind(LoadData());

    /// <summary>The taken cards, equal ones only once.</summary>
    static List<KarmaChoiceData> LoadData() =>
        !SaveLoadDataManager.Instance.ActiveRun.runInProgress
            ? []
            :
            [
                .. SaveLoadDataManager
                    .Instance.Runtime.acquiredKarmaCards.DistinctBy(taken =>
                        (taken.positiveId, taken.negativeId, taken.grade)
                    )
                    .Select(ToData)
                    .OfType<KarmaChoiceData>(),
            ];

    /// <summary>Null for a card that no longer exists.</summary>
    static KarmaChoiceData? ToData(KarmaCardSaveData taken)
    {
        KarmaManager karma = KarmaManager.Instance;
        if (karma.GetEffectById(taken.positiveId) is not KarmaPositiveEffect gain)
            return null;
        var price = karma.GetEffectById(taken.negativeId) as KarmaNegativeEffect;
        // An id without a known curse drops the card, while an empty id stays, since a gain can be
        // given alone.
        if (price is null && !string.IsNullOrEmpty(taken.negativeId))
            return null;
        // A curse that is over counts as none, so the purified text and 0 floors appear below.
        KarmaNegativeEffect? curse = taken.HasActiveNegative ? price : null;
        return new()
        {
            id = gain.EffectId,
            grade = taken.grade,
            positiveEffectId = gain.EffectId,
            positiveDescription = gain.GetDescription(),
            negativeEffectId = curse?.EffectId,
            negativeDescription = curse?.GetDescription() ?? Game.Of<Texts>().Get(PurifiedTextKey),
            negativeDurationFloors = curse is null ? 0 : taken.NegativeFloorsLeft ?? 0,
        };
    }
}

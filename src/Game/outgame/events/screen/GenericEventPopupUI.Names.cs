/*
 * Forwards flat names to parts held by the page's corners, gift rows, gauges and faces, and keeps
 * no state of its own. The gift names go through RowOf, which throws when the page has no row of
 * that kind. While the page is open and bound, Apply writes amounts, counts and switches anew each
 * second, so a value set there from outside doesn't last.
 */
using Engine;

/// <summary>Names that others use for parts of the page, which now lie in its rows and corners.</summary>
public sealed partial class GenericEventPopupUI
{
    public Text remainingText => corners.remainingText;
    public Text ownedText => corners.ownedText;
    public Image currencyIcon => corners.currencyIcon;

    /// <summary>
    /// EventFrame sets this box's height and scale in each LateUpdate, which undoes other changes
    /// to them.
    /// </summary>
    public Box frameRect => Object.NeedInChildren<EventFrame>().Object.Need<Box>();

    public Box loginRoot => Login.Object.Need<Box>();
    public Button loginButton => Login.claim;
    /// <summary>
    /// On as soon as the player claims, before the server confirms it; loginButton is off
    /// meanwhile.
    /// </summary>
    public Box loginCompletedRoot => Login.done;
    public Text loginAmountText => Login.amount;
    public Text loginLabel => Login.label;

    public Box participationRoot => Participation.Object.Need<Box>();
    public Button participationButton => Participation.claim;
    public Box participationCompletedRoot => Participation.done;
    public Text participationAmountText => Participation.amount;
    public Text participationLabel => Participation.label;

    public Box dropRoot => drops.Object.Need<Box>();
    public Text dropTitleText => drops.title;
    public Text dropText => drops.count;
    public Text dropDetailText => drops.detail;
    /// <summary>
    /// With a cap of 0, dropText reads "0 / 0" but this ends at 1, the least that
    /// EventGaugeRow.Show allows.
    /// </summary>
    public Slider dropSlider => drops.slider;

    public Box minigameRoot => minigame.Object.Need<Box>();
    public Text minigameTitleText => minigame.title;
    public Text minigameText => minigame.count;
    public Text minigameDetailText => minigame.detail;
    /// <summary>
    /// Empty when the status gives no reset time.
    /// </summary>
    public Text minigameResetText => minigame.reset;
    public Slider minigameSlider => minigame.slider;

    /// <summary>Says why the page shows nothing, and asks again.</summary>
    public Text messageText => faces.why;
    public Button refreshButton => faces.retry;

    EventGiftRow Login => RowOf(EventRewardKind.Login);
    EventGiftRow Participation => RowOf(EventRewardKind.Participation);
}

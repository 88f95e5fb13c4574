/// <summary>
/// An event that the server runs, round after round. Each round is an event of its own, with its own name.
/// </summary>
[Folder("events/rounds")]
public sealed class ServerEvent : ContentRecord, IChecked
{
    /// <summary>By it the game knows how the event looks.</summary>
    public string resourceId = "";

    /// <summary>The coin that is gathered in the event.</summary>
    public ItemIDType currency;
    public Round round = new();

    /// <summary>Where its coins are exchanged.</summary>
    public string exchangePage = "";

    /// <summary>What a tap brings each day.</summary>
    public int giftADay;

    /// <summary>What a run of that mode brings a day; 0 for an event that asks for none.</summary>
    public int runADay;
    public GameModeType runMode;

    /// <summary>How many that foes drop count a day; 0 for an event without drops.</summary>
    public int dropsADay;

    /// <summary>The modes in whose runs they count; empty for all.</summary>
    public List<GameModeType> dropModes = [];

    // A foe drops a coin in dropWeight of dropWeight + emptyWeight cases.
    public int dropWeight;
    public int emptyWeight;

    /// <summary>How much songs can bring a day; 0 for an event without songs.</summary>
    public int songsADay;

    /// <summary>
    /// Whether this is the shell event. It has server functions of its own, so lists of the other events leave it out.
    /// </summary>
    public bool IsShells => currency == ItemIDType.EventCoin;

    /// <summary>The name of the round that begins at that time.</summary>
    public string IdAt(long fromMs) => $"{resourceId}-{GameDays.KeyAt(fromMs).Replace("-", "")}";

    public void Check(ContentCheck check)
    {
        check.That(resourceId.Length > 0, resourceId);
        check.That(round.IsPossible, round.last, name: nameof(round));
        check.That(giftADay >= 0, giftADay);
        check.That(runADay >= 0, runADay);
        check.That(dropsADay >= 0 && (dropsADay == 0 || (dropWeight > 0 && emptyWeight >= 0)), dropsADay);
        check.That(songsADay >= 0, songsADay);
        if (AccountItems.Of(currency) is null)
            check.Mistake($"{currency} has no line in AccountItems, so it couldn't be spent", nameof(currency));
    }
}

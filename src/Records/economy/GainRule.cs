/// <summary>
/// How much of an item an account may gain for a certain reason. A limit of 0 doesn't count, but a rule without any
/// limit refuses the gain.
/// </summary>
public sealed class GainRule : IChecked
{
    /// <summary>The reasons that the game gives for a gain; none for any reason.</summary>
    public List<string> reasons = [];

    /// <summary>Empty for anything.</summary>
    public string what = "";
    public int aFloor;
    public int aDay;
    public int ever;

    /// <summary>
    /// Limits the gain to what lay in the rocks of the mine, down to the deepest floor that the player has reached.
    /// </summary>
    public bool ofMine;

    /// <summary>
    /// The item with which the player must have paid before. Empty when the gained item itself is what was paid, and
    /// comes back.
    /// </summary>
    public string paidWith = "";

    /// <summary>The payments that count, by their reasons; none when nothing has to be paid.</summary>
    public List<string> paidFor = [];
    public int price = 1;

    /// <summary>How much comes in at a time, or for each <see cref="price"/> that was paid.</summary>
    public int gives = 1;

    /// <summary>How many times a day it can be gained.</summary>
    public int TimesADay => aDay / gives;

    public bool Fits(string thing, string reason) =>
        (what.Length == 0 || what == thing) && (reasons.Count == 0 || reasons.Contains(reason));

    public void Check(ContentCheck check)
    {
        check.That(price > 0, price);
        check.That(gives > 0, gives);
    }
}

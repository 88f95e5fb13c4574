/// <summary>
/// How much of something may come in for a reason. Limits of 0 don't count; a rule without any limit refuses.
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

    /// <summary>As much as lay in the rocks of the mine, as deep as the player has come.</summary>
    public bool ofMine;

    /// <summary>With what it must have been paid before; empty when it is given back itself.</summary>
    public string paidWith = "";

    /// <summary>The payments that count, by their reasons; none when nothing has to be paid.</summary>
    public List<string> paidFor = [];
    public int price = 1;

    /// <summary>How much comes in at a time, or for each <see cref="price"/> that was paid.</summary>
    public int gives = 1;

    /// <summary>How often it is given.</summary>
    public int TimesADay => aDay / gives;

    public bool Fits(string thing, string reason) =>
        (what.Length == 0 || what == thing) && (reasons.Count == 0 || reasons.Contains(reason));

    public void Check(ContentCheck check)
    {
        check.That(price > 0, price);
        check.That(gives > 0, gives);
    }
}

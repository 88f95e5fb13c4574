/// <summary>Nine prizes, the hero's in the middle. Each draw takes one away, until that one is drawn.</summary>
[Folder("summons", Many = true)]
public sealed class PrizeBoard : ContentRecord, IChecked
{
    public const int Middle = 4;

    public string title = "";
    public PlayerType hero;
    public Round round = new();

    /// <summary>Catalyst stones or crystals. Only these can be bought on the board when some are missing.</summary>
    public ItemIDType paidWith = ItemIDType.PickupCatalystStone;

    /// <summary>The price of the first draw, the second and so on.</summary>
    public List<int> prices = [1, 1, 2, 2, 3, 3, 4, 4, 5];

    /// <summary>How likely the first draw, the second and so on takes the middle; 1 is certain.</summary>
    public List<double> chances = [0.03, 0.05, 0.08, 0.12, 0.18, 0.25, 0.35, 0.5, 1];
    public List<Prize> prizes = [];

    /// <summary>
    /// When the board is there, now or next, in milliseconds since 1970. Each time has a name of its own.
    /// </summary>
    public (string Id, long From, long Until) At(long nowMs)
    {
        (long from, long until) = round.At(nowMs);
        return ($"{Name}_{from / GameDays.DayMs}", from, until);
    }

    public void Check(ContentCheck check)
    {
        check.That(round.IsPossible, round.last, name: nameof(round));
        check.That(paidWith is ItemIDType.PickupCatalystStone or ItemIDType.CrystalStone, paidWith);
        check.That(
            prizes.Count > Middle && prices.Count == prizes.Count && chances.Count == prizes.Count,
            prizes.Count,
            name: nameof(prizes)
        );
        check.That(
            prizes.TrueForAll(static prize => prize.count > 0) && prices.TrueForAll(static price => price > 0),
            prizes.Count,
            name: nameof(prizes)
        );
        check.That(
            chances.TrueForAll(static chance => chance is >= 0 and <= 1) && chances is [.., 1],
            chances.Count,
            name: nameof(chances)
        );
    }
}

public sealed class Prize : IChecked
{
    static readonly IReadOnlyList<string> _grades = ["Common", "UnCommon", "Rare", "Epic", "Legend"];

    public ItemIDType item;
    public int count = 1;

    /// <summary>Colours its place on the board.</summary>
    public string grade = "Common";

    public void Check(ContentCheck check) =>
        check.That(_grades.Contains(grade), grade, expected: string.Join(" or ", _grades));
}

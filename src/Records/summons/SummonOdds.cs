/// <summary>
/// What comes out of boxes, tickets and summons, and how often. The server draws by it, and its page shows it to
/// everybody.
/// </summary>
[Folder("odds")]
public sealed class SummonOdds : ContentRecord, IChecked
{
    public const string ResourceName = "summons";

    /// <summary>In crystal stones, for each draw of equipment or heroes.</summary>
    public int price = 1;

    /// <summary>At most so many at once, for stones and for what lies in the bag.</summary>
    public int mostDraws = 10,
        mostOpened = 1000;

    public required EquipmentChances equipment;

    /// <summary>
    /// So many paid draws bring a piece of the best lines for sure, and so many let the player choose one.
    /// </summary>
    public int sureAfter = 90,
        choiceAfter = 180;
    public ChoiceWeeks choice = new();

    public required FreeBoxChances freeBox;
    public Dictionary<ItemIDType, EquipmentChances> tickets = [];

    /// <summary>Boxes that say what they hold.</summary>
    public Dictionary<ItemIDType, ItemRarity> boxes = [];

    /// <summary>How many fragments come of a hero, and how often of a hundred.</summary>
    public Dictionary<int, double> fragments = [];

    /// <summary>What the lesson about heroes gives.</summary>
    public Gift lesson = new();

    public void Check(ContentCheck check)
    {
        check.That(price > 0, price);
        check.That(sureAfter > 0, sureAfter);
        check.That(choiceAfter > 0, choiceAfter);
        check.That(
            choice.sets.Count > 0 && choice.sets.TrueForAll(static set => set.Count > 0),
            choice.sets.Count,
            name: nameof(choice)
        );
        check.That(freeBox.PiecesOf100 >= 0, freeBox.PiecesOf100, name: nameof(freeBox));
        check.That(Math.Abs(fragments.Values.Sum() - 100) < 1e-6, fragments.Values.Sum(), name: nameof(fragments));
    }
}

/// <summary>What the box holds that costs nothing.</summary>
public sealed class FreeBoxChances
{
    /// <summary>When it holds none of the gifts.</summary>
    public required EquipmentChances equipment;
    public List<FreeBoxGift> gifts = [];

    /// <summary>How many of a hundred boxes hold a piece of equipment.</summary>
    public double PiecesOf100 => 100 - gifts.Sum(static gift => gift.of100);
}

public sealed class FreeBoxGift
{
    /// <summary>Of a hundred boxes.</summary>
    public double of100;
    public Gift gift = new();
}

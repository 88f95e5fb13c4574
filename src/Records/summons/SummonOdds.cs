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

    /// <summary>How many can be drawn at once for stones, and how many opened at once from the bag.</summary>
    public int mostDraws = 10,
        mostOpened = 1000;

    public required EquipmentChances equipment;

    /// <summary>
    /// After how many paid draws a piece of the best lines is certain, and after how many the player may choose one.
    /// </summary>
    public int sureAfter = 90,
        choiceAfter = 180;
    public ChoiceWeeks choice = new();

    public required FreeBoxChances freeBox;
    public Dictionary<ItemIDType, EquipmentChances> tickets = [];

    /// <summary>Boxes that hold a known rarity.</summary>
    public Dictionary<ItemIDType, ItemRarity> boxes = [];

    /// <summary>By number of fragments of a hero: how many of a hundred draws bring as many.</summary>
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

/// <summary>What the free box holds.</summary>
public sealed class FreeBoxChances
{
    /// <summary>What the box holds when it has none of the gifts.</summary>
    public required EquipmentChances equipment;
    public List<FreeBoxGift> gifts = [];

    /// <summary>How many of a hundred boxes hold a piece of equipment.</summary>
    public double PiecesOf100 => 100 - gifts.Sum(static gift => gift.of100);
}

public sealed class FreeBoxGift
{
    /// <summary>How many of a hundred boxes hold it.</summary>
    public double of100;
    public Gift gift = new();
}

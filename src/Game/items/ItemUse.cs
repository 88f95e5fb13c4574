using Engine;

/// <summary>Says where an item is spent, and what has to be open for that.</summary>
[Folder("item-uses", Many = true)]
public sealed class ItemUse : ContentRecord
{
    /// <summary>The name of the place, which also stands on its door.</summary>
    public required TextRecord place;

    /// <summary>The door of the camp that leads there.</summary>
    public CampUnlock door = CampUnlock.Always;

    /// <summary>The mode that the item opens.</summary>
    public GameModeType? mode;

    /// <summary>Whether the player can go there now.</summary>
    public bool IsOpen => Stage <= ModeUnlocks.Cleared && (Stage > 0 || CampUnlocks.Has(door));

    /// <summary>
    /// The place as players read it: "Modes, after you clear stage 3", or "Shop: opens after your next run".
    /// </summary>
    public string Written
    {
        get
        {
            Texts texts = Game.Of<Texts>();
            if (IsOpen)
                return texts.Of(place);
            if (Stage > 0)
                return texts.Format("item-use.from", texts.Of(place), Stage);
            string opening = CampUnlocks.RunsUntil(door) switch
            {
                0 => texts.Format("item-use.home", texts.Of(place)),
                1 => texts.Format("item-use.next", texts.Of(place)),
                var runs => texts.Format("item-use.runs", texts.Of(place), runs),
            };
            if (door != CampUnlock.Astra || AstraManager.CanPayFirstStar)
                return opening;
            int price = AstraManager.GetUpgradeCostForStatLevel(1);
            // Once the lesson before the one on Astra is done, only the seeds are missing.
            return SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone
                ? texts.Format("item-use.seeds", texts.Of(place), price)
                : texts.Format("item-use.with-seeds", opening, price);
        }
    }

    /// <summary>
    /// The same behind other sentences, where a mere "Bag" would be a stray word: "Where to use: Bag", or "Shop: opens
    /// after your next run".
    /// </summary>
    /// <param name="openStyle">The text style of a place that is open.</param>
    public string WriteOut(string? openStyle = null)
    {
        if (!IsOpen && Stage == 0)
            return Written;
        return Game.Of<Texts>()
            .Format("bag.where", IsOpen && openStyle is not null ? $"<style={openStyle}>{Written}</style>" : Written);
    }

    /// <summary>The stage that opens the place; 0 when none does.</summary>
    int Stage => mode is { } opened ? ModeUnlocks.StageFor(opened) : CampUnlocks.StageFor(door);
}

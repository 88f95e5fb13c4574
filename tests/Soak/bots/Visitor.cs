using Engine;

/// <summary>
/// Does everything in a run except fighting: goes to altars, chests, people and things on the floor, puts blessings on
/// the board, buys, chooses cards and answers other questions.
/// </summary>
sealed class Visitor(GameDriver driver, Random chance)
{
    const double LongestWaySeconds = 10,
        ThinkingSeconds = 0.6;
    const int MostBargains = 5;

    readonly Bot _answers = new(driver, chance);
    readonly HashSet<Component> _visited = [];
    readonly List<BlessingAltarController> _altars = [];
    readonly List<Chest> _chests = [];
    readonly List<NPC> _people = [];
    readonly List<Pot> _pots = [];
    readonly List<ItemEntity> _things = [];
    Component? _next;
    double _until,
        _asked;
    int _bargains;

    /// <summary>
    /// Whether he puts blessings of one kind into lines and prefers cards that raise his attack. Otherwise he decides
    /// at random.
    /// </summary>
    public bool IsSensible { get; init; }

    public int Laid { get; private set; }
    public int Bought { get; private set; }

    /// <summary>Makes the next move in the popup that is open.</summary>
    public void Answer()
    {
        if (_answers.IsAsked)
        {
            _answers.Liked = IsSensible ? "AttackBoost" : null;
            _answers.Step();
            return;
        }
        if (UIManager.Instance.CurrentOpenPopup is not { } popup || popup is KarmaSelectUI or ResurrectPopupUI)
            return;
        if (!driver.Game.Clock.IsRealOver(_asked))
            return;
        _asked = driver.Game.Clock.RealTime + ThinkingSeconds;
        switch (popup)
        {
            case BlessBingoPopup board:
                Lay(board);
                break;
            case BlessRearrangePopup board:
                board.GoBack();
                break;
            case NPCShopPopupUI shop when _bargains < MostBargains:
                _bargains++;
                Button good = shop.shopSlots[chance.Next(shop.shopSlots.Length)].purchaseButton;
                int gold = ItemManager.Instance.Gold;
                for (int tap = 0; tap < 2 && good.IsActive; tap++)
                {
                    driver.Click(good);
                    driver.Run(0.4f);
                }
                if (ItemManager.Instance.Gold < gold)
                    Bought++;
                break;
            default:
                _bargains = 0;
                popup.Close();
                break;
        }
    }

    /// <summary>Where he goes next in a cleared room; null when he has seen everything.</summary>
    /// <param name="onlyAltars">Whether only altars count, as in the camp, where people only talk.</param>
    public Grid? Goal(RoomController room, bool onlyAltars = false)
    {
        double now = driver.Game.Clock.RealTime;
        if (_next is not null && (now > _until || !IsWorthIt(_next)))
        {
            _visited.Add(_next);
            _next = null;
        }
        if (_next is null && Find(room, onlyAltars) is { } found)
        {
            _next = found;
            _until = now + LongestWaySeconds;
        }
        return PlaceOf(_next);
    }

    /// <summary>Forgets what he has seen. Needed in each new room.</summary>
    public void Forget()
    {
        _next = null;
        _visited.Clear();
    }

    Component? Find(RoomController room, bool onlyAltars)
    {
        room.Object.GetAllInChildren(_altars);
        room.Object.GetAllInChildren(_chests);
        room.Object.GetAllInChildren(_people);
        room.Object.GetAllInChildren(_pots);
        driver.Game.Tree.Root.GetAllInChildren(_things);
        Component? found = new IEnumerable<Component>[] { _altars, _things, _chests, _pots, _people }
            .Where(all => all == _altars || !onlyAltars)
            .SelectMany(all => all)
            .FirstOrDefault(one => !_visited.Contains(one) && IsWorthIt(one) && PlaceOf(one) is not null);
        _altars.Clear();
        _chests.Clear();
        _people.Clear();
        _pots.Clear();
        _things.Clear();
        return found;
    }

    static bool IsWorthIt(Component one) =>
        one is { IsActive: true }
        && one switch
        {
            BlessingAltarController altar => altar.HasDirectionGuideTarget,
            Chest chest => chest.Type == ChestType.Special || ItemManager.Instance.Keys > 0,
            ItemEntity { thisItemData: { } item } => !ConsumableItem.IsLeftBy(GameManager.Instance.ActivePlayer!, item),
            ItemEntity => false,
            _ => true,
        };

    static Grid? PlaceOf(Component? one) =>
        one switch
        {
            BlessingAltarController altar => altar.GuideGrid,
            GridEntity body => body.ThisGrid,
            ItemEntity thing => thing.ThisGrid
                ?? GridRepository.Instance.GetGridAt(
                    (int)MathF.Round(thing.Object.Position.X),
                    (int)MathF.Round(thing.Object.Position.Y)
                ),
            _ => null,
        };

    void Lay(BlessBingoPopup popup)
    {
        BingoManager board = driver.Find<BingoManager>();
        if (popup.ConfirmButton.isPressable)
        {
            driver.Click(popup.ConfirmButton);
            Laid++;
            return;
        }
        if (!popup.SourceBlessSlot.IsActive)
            return;
        BlessInstance?[,] state = board.GetCurrentBoardState();
        int[] open =
        [
            .. Enumerable
                .Range(0, state.Length)
                .Where(slot => !board.IsSlotLocked(slot) && !board.Curses.IsSlotCursed(slot)),
        ];
        int[] free = [.. open.Where(slot => state.At(slot) is null)];
        // On a full board he gives the blessing away, or replaces another one.
        Component onto =
            free.Length > 0 ? popup.CurrentBoard.slots[Choose(free)]
            : open.Length > 0 && chance.Next(2) == 0 ? popup.CurrentBoard.slots[open[chance.Next(open.Length)]]
            : popup.RemoveSlot;
        driver.Drag(popup.SourceBlessSlot, onto, restSeconds: 0.3f);

        int Choose(int[] free) =>
            IsSensible && popup.SourceBlessSlot.GetCurrentBless() is { } won
                ? free.MaxBy(slot => Company(slot, state, won))
                : free[chance.Next(free.Length)];
    }

    /// <summary>
    /// How good the slot is for that blessing: counts the lines through it that can still be completed with its kind,
    /// and what they have already.
    /// </summary>
    static int Company(int slot, BlessInstance?[,] board, BlessInstance won) =>
        Enum.GetValues<BingoLine>()
            .Select(line => BingoLines.SlotsOf(line, board.GetLength(0)))
            .Where(slots =>
                slots.Contains(slot)
                && slots.TrueForAll(at =>
                    board.At(at) is not { } other || other.ActiveTags.Any(won.ActiveTags.Contains)
                )
            )
            .Sum(slots => 1 + 2 * slots.Count(at => board.At(at) is not null));
}

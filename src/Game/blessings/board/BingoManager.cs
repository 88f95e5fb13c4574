using Engine;

/// <summary>
/// The board on which the hero's blessings lie. A complete line of blessings that share a tag makes all of them
/// stronger. Which blessing lies where is stored only in the live run, so there is no second copy that could differ.
/// For curses, see <see cref="BoardCurses"/>.
/// </summary>
public sealed partial class BingoManager : Singleton<BingoManager>
{
    public required TagColorMapping colorMapping;

    readonly HashSet<int> _lockedSlots = [];
    Ref<PlayerBlesses> _target;

    public BingoManager() => Curses = new(this);

    public BoardCurses Curses { get; }

    /// <summary>The blessings of the hero whose board this is.</summary>
    public PlayerBlesses? targetPlayerBlesses => _target.Now;

    public BingoSize currentBingoSize =>
        Live.bingoSize == (int)BingoSize.Size4x4 ? BingoSize.Size4x4 : BingoSize.Size3x3;
    public int BoardDimension => (int)currentBingoSize;
    public int TotalSlots => BoardDimension * BoardDimension;
    public bool HasBlessings => Slots.Any(static slot => !string.IsNullOrEmpty(slot));

    /// <summary>As they were found when the board last changed.</summary>
    public IReadOnlyList<BingoLine> CompletedLines { get; private set; } = [];

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static SaveLoadDataManager.RunRuntime Live => Save.Runtime;

    string?[] Slots => currentBingoSize == BingoSize.Size4x4 ? Live.bingo : Live.bingo3x3;

    // A run and its hero.

    public void Initialize(Player player)
    {
        (CompletedLines, Live.bingoSize) = ([], BoardDimension);
        _lockedSlots.Clear();
        if (Save.CurrentStage == StageType.Tutorial && currentBingoSize == BingoSize.Size3x3)
        {
            Array.Clear(Curses.GetCursedSlots());
            SetLockedSlots(Enumerable.Range(1, TotalSlots - 1), notifyBoardUpdated: true);
        }
        RegisterPlayer(player);
    }

    public void RegisterPlayer(Player player) => _target = player.currentPlayerBlesses;

    /// <summary>
    /// Called once the hero has his blessings again. Slots with blessings that he doesn't own are cleared.
    /// </summary>
    public void LoadFromRuntime(Player player)
    {
        RegisterPlayer(player);
        UpdateBoardState(GetCurrentBoardState());
    }

    /// <summary>Changes the size of the board. The new one is empty and has no curses.</summary>
    public void SetBoardSize(BingoSize size)
    {
        if (size == currentBingoSize)
            return;
        targetPlayerBlesses?.ClearAllArtifacts(clearDictionary: true);
        Live.blessings.Clear();
        Empty();
        Live.bingoSize = (int)size;
        TellBoardUpdated();
    }

    // Blessings on the board.

    /// <summary>Returns a new array, indexed by column and row.</summary>
    public BlessInstance?[,] GetCurrentBoardState()
    {
        var board = new BlessInstance?[BoardDimension, BoardDimension];
        if (targetPlayerBlesses is not { } hero)
            return board;
        string?[] slots = Slots;
        for (int slot = 0; slot < slots.Length; slot++)
            if (slots[slot] is { Length: > 0 } id)
                board.Put(slot, hero.MyArtifacts.GetValueOrDefault(id));
        return board;
    }

    /// <summary>Replaces the whole board. Every change of more than one slot comes through here.</summary>
    public void UpdateBoardState(BlessInstance?[,] newState)
    {
        if (newState.Length != TotalSlots)
            throw new ArgumentException($"A board of {TotalSlots} slots can't become one of {newState.Length}.");
        string?[] slots = Slots;
        for (int slot = 0; slot < slots.Length; slot++)
            slots[slot] = newState.At(slot)?.InstanceID;
        RefreshBingoGradesAndNotify();
        SaveSoon();
    }

    public void MoveBlessing(int fromX, int fromY, int toX, int toY)
    {
        BlessInstance?[,] board = GetCurrentBoardState();
        if (
            !IsOnBoard(fromX, fromY)
            || !IsOnBoard(toX, toY)
            || board[fromX, fromY] is not { } moved
            || board[toX, toY] is not null
        )
            return;
        (board[fromX, fromY], board[toX, toY]) = (null, moved);
        UpdateBoardState(board);
    }

    /// <summary>Clears the slot, and takes the blessing away from the hero.</summary>
    public void RemoveBlessingFromBoard(int x, int y)
    {
        BlessInstance?[,] board = GetCurrentBoardState();
        if (!IsOnBoard(x, y) || board[x, y] is not { } removed)
            return;
        targetPlayerBlesses!.RemoveBlessing(removed.InstanceID); // Without a hero there would be nothing to remove.
        board[x, y] = null;
        UpdateBoardState(board);
    }

    /// <summary>
    /// Clears the slot of a blessing that was used up or taken away. The hero's list stays as it is, and nothing is
    /// saved.
    /// </summary>
    public void ClearSlotByInstanceId(string? instanceId)
    {
        if (string.IsNullOrEmpty(instanceId))
            return;
        int slot = Array.IndexOf(Slots, instanceId);
        if (slot >= 0)
            Slots[slot] = null;
        RefreshBingoGradesAndNotify();
    }

    // Lines.

    public void RefreshBingoGradesAndNotify()
    {
        RecalculateAllBingosAndGrades();
        TellBoardUpdated();
    }

    public void RecalculateAllBingosAndGrades()
    {
        CompletedLines = LineGrades.Renew(GetCurrentBoardState());
        targetPlayerBlesses?.ReapplyAllBuffs();
    }

    public List<BingoLine> FindAllCompletedLines(BlessInstance?[,] boardState) =>
        BingoLines.FindAllCompletedLines(boardState);

    public List<int> GetSlotIndicesFromLine(BingoLine line) => BingoLines.SlotsOf(line, BoardDimension);

    /// <summary>The colours of all frames, row by row.</summary>
    public Color[] GetFrameColors()
    {
        BlessInstance?[,] board = GetCurrentBoardState();
        return [.. Enumerable.Range(0, board.Length).Select(slot => FrameColor(slot, board, CompletedLines))];
    }

    /// <param name="lines">The complete lines of that board.</param>
    public Color FrameColor(int slot, BlessInstance?[,] board, IReadOnlyList<BingoLine> lines)
    {
        if (slot < 0 || slot >= board.Length)
            return Color.White;
        if (board.At(slot) is not { } blessing || BingoLines.TagOf(slot, lines, board) is not { } tag)
            return colorMapping.noneBingoColor;
        return colorMapping.GetColorByTag(blessing.ActiveTags.Contains(BlessTag.Oblivion) ? BlessTag.Oblivion : tag);
    }

    public bool[] GetCursedSlots() => Curses.GetCursedSlots();

    // Locked slots: the player can neither fill nor empty them. They aren't saved, so they must be locked again after a
    // load.

    public bool IsSlotLocked(int index) => _lockedSlots.Contains(index);

    public void SetLockedSlots(IEnumerable<int> slotIndices, bool notifyBoardUpdated)
    {
        _lockedSlots.Clear();
        _lockedSlots.UnionWith(slotIndices);
        if (notifyBoardUpdated)
            TellBoardUpdated();
    }

    public void UnlockSlot(int index)
    {
        if (_lockedSlots.Remove(index))
            TellBoardUpdated();
    }

    public int CountUnlockedEmptyBlessingSlots()
    {
        string?[] slots = Slots;
        int count = 0;
        for (int slot = 0; slot < slots.Length; slot++)
            if (string.IsNullOrEmpty(slots[slot]) && !IsSlotLocked(slot) && !Curses.IsSlotCursed(slot))
                count++;
        return count;
    }

    public void TellBoardUpdated()
    {
        EventManager.Instance.OnBoardUpdated?.Invoke(GetCurrentBoardState());
    }

    bool IsOnBoard(int x, int y) => x >= 0 && x < BoardDimension && y >= 0 && y < BoardDimension;

    void Empty()
    {
        Live.bingo = new string?[BoardSize.LargeSlots];
        Live.cursedSlots = new bool[BoardSize.LargeSlots];
        Live.bingo3x3 = new string?[BoardSize.SmallSlots];
        Live.cursedSlots3x3 = new bool[BoardSize.SmallSlots];
        CompletedLines = [];
    }

    static void SaveSoon() => Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
}

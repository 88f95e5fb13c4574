using Engine;

/// <summary>
/// One blessing that a hero owns or is offered, with its tags, its grade, and the bonus grades that lines on the board
/// add.
/// </summary>
public sealed class BlessInstance
{
    public const int HighestGrade = 3;

    static readonly int _tagCount = Enum.GetValues<BlessTag>().Length;

    readonly int[] _bonusGrades = new int[_tagCount];

    /// <param name="tagsToActivate">How many of its tags are active; a negative number means all.</param>
    public BlessInstance(Bless baseData, int tagsToActivate)
        : this(baseData, null, null, tagsToActivate) { }

    /// <param name="random">
    /// A seeded source, for offers that must come out the same again. Null for free chance.
    /// </param>
    public BlessInstance(Bless baseData, IChance? random, string? instanceId, int tagsToActivate)
    {
        (BaseData, customStateValue) = (baseData, baseData.defaultCustomStateValue);
        InstanceID = string.IsNullOrEmpty(instanceId) ? Guid.NewGuid().ToString() : instanceId;
        if (IsJoker)
            return;
        SetActiveTagsRandomly(tagsToActivate < 0 ? Conditions.Count : tagsToActivate, random ?? Game.Of<IChance>());
        NormalizeActiveTagsForPossibleConditions();
    }

    /// <summary>The blessing's tags or grades have changed.</summary>
    public event Action? OnGradeUpgraded;

    /// <summary>
    /// While this is above 0, bonus grades don't raise <see cref="OnGradeUpgraded"/>. The code that raises it announces
    /// all changes together afterwards.
    /// </summary>
    public static int SuppressGradeUpgradedDepth
    {
        get => Game.Find<Silence>()?.Depth ?? 0;
        set => Game.Own<Silence>().Depth = value;
    }

    public Bless BaseData { get; }

    /// <summary>Identifies the blessing in the slots of the board and in saves.</summary>
    public string InstanceID { get; private set; }

    public TagSet ActiveTags { get; } = [];
    public int BaseGrade { get; private set; }

    /// <summary>
    /// A number for the blessing's effect, such as its stacks. It is saved with the blessing, so it can outlive the
    /// effect.
    /// </summary>
    public float customStateValue { get; set; }

    public BlessingMaxHpRecoveryState MaxHpRecovery { get; private set; } = new();

    /// <summary>The offer from which the blessing came.</summary>
    public string SourceOfferKey { get; set; } = "";
    public bool FromKarmaShopResonanceGrant { get; set; }
    public bool IsOfResonanceStone => IsResonanceStone(BaseData.itemID, FromKarmaShopResonanceGrant);
    public bool FromBlessingAltarGrant { get; set; }

    /// <summary>The blessing comes from the camp's board, which had another size than that of the run.</summary>
    public bool FromCampBoardSizeTransfer { get; set; }

    /// <summary>
    /// Set by a karma curse: the player learns which blessing this is only when it lies on the board.
    /// </summary>
    public bool HiddenUntilPlacement { get; set; }

    public bool IsJoker => BaseData.IsJoker;

    /// <summary>
    /// A purification potion that the player can recognise. A hidden one must be treated like any other blessing, or
    /// the slot that is suggested for it would give it away.
    /// </summary>
    public bool IsKnownPotion => !HiddenUntilPlacement && BaseData.buffEffect is PurificationPotionBuff;

    /// <summary>A joker survives the first curse that it breaks.</summary>
    public bool SurvivesCurse => IsJoker && !ActiveTags.Contains(BlessTag.Oblivion);

    /// <summary>
    /// Whether the player has to expect that a curse eats the blessing. He can't recognise a hidden one.
    /// </summary>
    public bool IsEatenByCurses => HiddenUntilPlacement || !IsKnownPotion && !SurvivesCurse;

    /// <summary>What its lines improve.</summary>
    public IEnumerable<ConditionData> Growing =>
        BaseData.buffEffect.Told.Where(condition => ActiveTags.Contains(condition.possibleTag));

    List<ConditionData> Conditions => BaseData.buffEffect.possibleConditions;

    /// <summary>Whether a blessing is a resonance stone, or was bought in the karma shop to stay like one.</summary>
    public static bool IsResonanceStone(int itemId, bool isBought) =>
        isBought || KarmaManager.IsResonanceStoneBlessId(itemId);

    public int GetGradeForTag(BlessTag tag) => Math.Min(HighestGrade, BaseGrade + _bonusGrades[(int)tag]);

    public bool HasPossibleConditionTag(BlessTag tag) => BaseData.buffEffect.HasTag(tag);

    /// <summary>Gives the blessing another name in slots and saves. An empty one changes nothing.</summary>
    public void SetInstanceID(string? id)
    {
        if (!string.IsNullOrEmpty(id))
            InstanceID = id;
    }

    public void SetBaseGrade(int grade) => BaseGrade = Math.Clamp(grade, 0, HighestGrade);

    public void AddBonusGradeForTag(BlessTag tag, int amount)
    {
        if (!ActiveTags.Contains(tag) && !HasPossibleConditionTag(tag))
            return;
        // Checked before the bonus is added, so the sum may exceed the highest grade. GetGradeForTag caps it.
        if (_bonusGrades[(int)tag] >= HighestGrade)
            return;
        _bonusGrades[(int)tag] += amount;
        if (SuppressGradeUpgradedDepth == 0)
            NotifyGradeUpgraded();
    }

    public void ResetAllBonusGrades() => Array.Clear(_bonusGrades);

    public void NotifyGradeUpgraded() => OnGradeUpgraded?.Invoke();

    public void ForceSetTag(BlessTag tag)
    {
        ActiveTags.Clear();
        ActiveTags.Add(tag);
        NormalizeActiveTagsForPossibleConditions();
    }

    /// <summary>
    /// Makes this an Oblivion blessing: it matches every tag in a line, and all its own tags gain from the line.
    /// </summary>
    public void ConvertToOblivion()
    {
        ActiveTags.Clear();
        ActiveTags.Add(BlessTag.Oblivion);
        AddAllTags();
        NotifyGradeUpgraded();
    }

    /// <summary>Activates every tag that the blessing can have, as Oblivion blessings do.</summary>
    public void AddAllTags()
    {
        foreach (ConditionData condition in Conditions)
            if (condition.possibleTag != BlessTag.Joker)
                ActiveTags.Add(condition.possibleTag);
    }

    /// <summary>
    /// Turns a joker that has just broken a curse into an Oblivion blessing. False for all other blessings: the curse
    /// destroys them.
    /// </summary>
    public bool TryTransformJokerBlessingAfterCurseBreak()
    {
        if (!SurvivesCurse)
            return false;
        ConvertToOblivion();
        EventManager.Instance.BroadcastBlessingEffect(BaseData.itemIcon);
        return true;
    }

    /// <param name="oblivionChance">A fraction.</param>
    public void RerollTagsLikeAltar(float oblivionChance, IChance? random = null)
    {
        IChance chance = random ?? Game.Of<IChance>();
        ActiveTags.Clear();
        if (Conditions.Count == 0)
            return;
        bool isOblivion = chance.NextDouble() < oblivionChance;
        // Drawn in both cases, so that later draws from this source don't depend on the outcome.
        BlessTag drawn = chance.Pick(Conditions).possibleTag;
        if (isOblivion)
        {
            ActiveTags.Add(BlessTag.Oblivion);
            ActiveTags.AddRange(Conditions.Select(condition => condition.possibleTag));
        }
        ActiveTags.Add(drawn);
        NotifyGradeUpgraded();
    }

    /// <summary>Restores what was saved. Everything is checked, since players can edit the file.</summary>
    public void RestoreSavedState(
        int grade,
        IEnumerable<BlessTag> tags,
        float customValue,
        BlessingMaxHpRecoveryState? maxHpRecovery
    )
    {
        SetBaseGrade(grade);
        ActiveTags.Clear();
        ActiveTags.AddRange(tags.Where(Enum.IsDefined));
        customStateValue = float.IsFinite(customValue) ? customValue : BaseData.defaultCustomStateValue;
        MaxHpRecovery = maxHpRecovery?.Clone() ?? new();
        NormalizeActiveTagsForPossibleConditions();
    }

    /// <summary>Saved runs depend on how many numbers this draws and in which order.</summary>
    void SetActiveTagsRandomly(int count, IChance random)
    {
        if (random.NextDouble() < BaseData.oblivionChancePercentage / 100)
        {
            ActiveTags.Add(BlessTag.Oblivion);
            return; // All other tags follow from this one.
        }
        // A tag with two conditions is listed twice, and so twice as likely.
        List<BlessTag> lots = Conditions.ConvertAll(condition => condition.possibleTag);
        ActiveTags.AddRange(random.PickSome(lots, count));
    }

    /// <summary>Removes tags that the blessing can't have, and makes sure that at least one is left.</summary>
    void NormalizeActiveTagsForPossibleConditions()
    {
        bool isOblivion = ActiveTags.Contains(BlessTag.Oblivion),
            hasNoTags = IsJoker && !isOblivion;
        if (hasNoTags || Conditions.Count == 0)
            return;
        ActiveTags.RemoveAll(tag =>
            tag != BlessTag.Oblivion && (tag == BlessTag.Joker || !HasPossibleConditionTag(tag))
        );
        if (isOblivion)
            AddAllTags();
        else if (ActiveTags.Count == 0)
            ActiveTags.Add(
                (Conditions.Find(condition => condition.possibleTag != BlessTag.Joker) ?? Conditions[0]).possibleTag
            );
    }

    sealed class Silence
    {
        public int Depth { get; set; }
    }
}

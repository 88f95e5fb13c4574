using Engine;

/// <summary>
/// One blessing that a hero has, or that is offered to it: its tags, its grade, and what its lines on the board add to
/// it.
/// </summary>
public sealed class BlessInstance
{
    public const int HighestGrade = 3;

    static readonly int _tagCount = Enum.GetValues<BlessTag>().Length;

    readonly int[] _bonusGrades = new int[_tagCount];

    /// <param name="tagsToActivate">As many of its tags as that; all if it is negative.</param>
    public BlessInstance(Bless baseData, int tagsToActivate)
        : this(baseData, null, null, tagsToActivate) { }

    /// <param name="random">For offers that must be the same again. Without one, the tags are drawn freely.</param>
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

    /// <summary>While it is above 0, bonus grades come silently: whoever raises it tells of them all at once.</summary>
    public static int SuppressGradeUpgradedDepth
    {
        get => Game.Find<Silence>()?.Depth ?? 0;
        set => Game.Own<Silence>().Depth = value;
    }

    public Bless BaseData { get; }

    /// <summary>Slots of the board and saves know it by this.</summary>
    public string InstanceID { get; }

    public TagSet ActiveTags { get; } = [];
    public int BaseGrade { get; private set; }

    /// <summary>
    /// What the blessing's effect counts. The number outlives the effect, and the game when it is closed.
    /// </summary>
    public float customStateValue { get; set; }

    public BlessingMaxHpRecoveryState MaxHpRecovery { get; private set; } = new();

    /// <summary>The offer from which the blessing came.</summary>
    public string SourceOfferKey { get; set; } = "";
    public bool FromKarmaShopResonanceGrant { get; set; }
    public bool IsOfResonanceStone =>
        FromKarmaShopResonanceGrant || KarmaManager.IsResonanceStoneBlessId(BaseData.itemID);
    public bool FromBlessingAltarGrant { get; set; }

    /// <summary>The blessing was on the board of the camp, which had another size.</summary>
    public bool FromCampBoardSizeTransfer { get; set; }

    /// <summary>A curse of karma: the player sees what it is once it lies on the board.</summary>
    public bool HiddenUntilPlacement { get; set; }

    /// <summary>A joker has no tags and breaks a curse unharmed.</summary>
    public bool IsJoker => BaseData.buffEffect is JokerBuff;

    /// <summary>As far as the player knows: a hidden one must not tell by the slot that is offered for it.</summary>
    public bool IsKnownPotion => !HiddenUntilPlacement && BaseData.buffEffect is PurificationPotionBuff;

    List<ConditionData> Conditions => BaseData.buffEffect.possibleConditions;

    public int GetGradeForTag(BlessTag tag) => Math.Min(HighestGrade, BaseGrade + _bonusGrades[(int)tag]);

    public bool HasPossibleConditionTag(BlessTag tag) => BaseData.buffEffect.HasTag(tag);

    public void SetBaseGrade(int grade) => BaseGrade = Math.Clamp(grade, 0, HighestGrade);

    public void AddBonusGradeForTag(BlessTag tag, int amount)
    {
        if (!ActiveTags.Contains(tag) && !HasPossibleConditionTag(tag))
            return;
        // Asked before the bonus is added, so a large one may pass the highest grade; what is read never does.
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

    /// <summary>From now on it matches every tag, and grows with all of its own.</summary>
    public void ConvertToOblivion()
    {
        ActiveTags.Clear();
        ActiveTags.Add(BlessTag.Oblivion);
        AddAllTags();
        NotifyGradeUpgraded();
    }

    /// <summary>Every tag that it can have. Those who match all tags have them all.</summary>
    public void AddAllTags()
    {
        foreach (ConditionData condition in Conditions)
            if (condition.possibleTag != BlessTag.Joker)
                ActiveTags.Add(condition.possibleTag);
    }

    /// <summary>
    /// A joker survives the curse that it breaks, as another blessing. False for all others, which the curse destroys.
    /// </summary>
    public bool TryTransformJokerBlessingAfterCurseBreak()
    {
        if (!IsJoker || ActiveTags.Contains(BlessTag.Oblivion))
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
        // Drawn either way, or what is drawn after it would depend on this.
        BlessTag drawn = chance.Pick(Conditions).possibleTag;
        if (isOblivion)
        {
            ActiveTags.Add(BlessTag.Oblivion);
            ActiveTags.AddRange(Conditions.Select(condition => condition.possibleTag));
        }
        ActiveTags.Add(drawn);
        NotifyGradeUpgraded();
    }

    /// <summary>Files can hold any number and any tag.</summary>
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
        // Two conditions of one tag are two lots.
        List<BlessTag> lots = Conditions.ConvertAll(condition => condition.possibleTag);
        ActiveTags.AddRange(random.PickSome(lots, count));
    }

    /// <summary>Leaves only tags that the blessing can have, and at least one of them.</summary>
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

using System.Collections.Frozen;
using System.Diagnostics.CodeAnalysis;

/// <summary>The options that a stone can roll, how likely each is, and how much it may give in each grade.</summary>
[Folder("stones/options")]
public sealed partial class StoneSubOptionPool : ContentRecord
{
    public const string InvincibilityOnHitChanceOptionKey = "invincibility_on_hit_chance",
        KarmaGainPercentOptionKey = "karma_gain_percent",
        ExtraGoldOnGainChanceOptionKey = "extra_gold_on_gain_chance";

    const float Tenth = 0.1f;

    /// <summary>Begins a remark behind a key, which only tells rows with the same key apart.</summary>
    const string Remark = " #";

    /// <summary>
    /// The options that do something else than raise a stat. Whoever does it asks the stones for the sum of the key.
    /// </summary>
    static readonly FrozenDictionary<string, StoneEffect> _effects = new Dictionary<string, StoneEffect>
    {
        [InvincibilityOnHitChanceOptionKey] = new("UI_Stat_InvincibilityOnHit_Chance_Info", NamesAmount: true),
        [KarmaGainPercentOptionKey] = new("UI_Stat_KarmaGainP", NamesAmount: false),
        [ExtraGoldOnGainChanceOptionKey] = new("UI_Stat_ExtraGoldOnGain_Chance_Info", NamesAmount: true),
    }.ToFrozenDictionary();

    public List<Entry> entries = [];

    public IReadOnlyList<Entry> Entries => entries;

    public static string NormalizeOptionKey(string? optionKey)
    {
        if (string.IsNullOrEmpty(optionKey))
            return "";
        int end = optionKey.IndexOf(Remark, StringComparison.Ordinal);
        return end < 0 ? optionKey : optionKey[..end].TrimEnd();
    }

    /// <summary>Null for an option that raises its stat.</summary>
    public static StoneEffect? EffectOf(string? key) => _effects.GetValueOrDefault(NormalizeOptionKey(key));

    public static void CollectAppliedStatTypes(Entry entry, List<StatType>? dest)
    {
        if (dest is null)
            return;
        dest.Clear();
        dest.Add(entry.statType);
        foreach (StatType stat in entry.linkedStatTypes ?? [])
            if (!dest.Contains(stat))
                dest.Add(stat);
    }

    public bool TryGetEntry(string? optionKey, [NotNullWhen(true)] out Entry? entry)
    {
        entry = null;
        if (string.IsNullOrEmpty(optionKey))
            return false;
        string key = NormalizeOptionKey(optionKey);
        foreach (Entry one in entries)
            if (NormalizeOptionKey(one.optionKey) == key)
            {
                entry = one;
                return true;
            }
        return false;
    }

    public static bool TryGetBand(Entry entry, ItemRarity optionRarity, out RarityValueBand band)
    {
        foreach (RarityValueBand one in entry.valueBands ?? [])
            if (one.rarity == optionRarity)
            {
                band = one;
                return true;
            }
        band = default;
        return false;
    }

    public static bool HasBand(Entry entry, ItemRarity optionRarity) => TryGetBand(entry, optionRarity, out _);

    public static float RollValueInBand(RarityValueBand band, IChance source) => Roll(band, Tenth, source);

    /// <summary>Tables say 5 for 5 %, where the game counts with 0.05.</summary>
    public static float ToRuntimeModifierValue(StatType statType, ModifierType modifierType, float rolledTableValue) =>
        modifierType == ModifierType.Percent || statType == StatType.CriticalDamage
            ? rolledTableValue / 100
            : rolledTableValue;

    /// <summary>
    /// Draws the grade, the option and its value, in this order. False when the tables have nothing to roll.
    /// </summary>
    public bool TryRollSingleSubOption(
        ItemRarity stoneRarity,
        StoneSettings? settings,
        out StoneSubOption result,
        IChance source
    )
    {
        result = default;
        if (
            settings is null
            || PickGrade(stoneRarity, settings, source) is not { } grade
            || PickEntry(grade, source) is not { } entry
        )
            return false;
        // Only options with a band for the grade are drawn.
        TryGetBand(entry, grade, out RarityValueBand band);
        result = Build(entry, band, source);
        return true;
    }

    /// <summary>Draws only the value. False when there is no such option in that grade.</summary>
    public bool TryBuildRolledSubOption(
        string? optionKey,
        ItemRarity optionRarity,
        out StoneSubOption result,
        IChance source
    )
    {
        result = default;
        if (!TryGetEntry(optionKey, out Entry? entry) || !TryGetBand(entry, optionRarity, out RarityValueBand band))
            return false;
        result = Build(entry, band, source);
        return true;
    }

    /// <summary>An option may come twice. Fewer than asked for when the tables have nothing to roll.</summary>
    public List<StoneSubOption> RollSubOptions(
        int count,
        ItemRarity stoneRarity,
        StoneSettings? settings,
        IChance source
    )
    {
        List<StoneSubOption> rolled = [];
        while (rolled.Count < count && TryRollSingleSubOption(stoneRarity, settings, out StoneSubOption option, source))
            rolled.Add(option);
        return rolled;
    }

    /// <summary>
    /// Whether a stone of that rarity can have rolled this option. Devices roll by themselves, so the server must not
    /// simply believe them.
    /// </summary>
    public bool CanHaveRolled(ItemRarity stoneRarity, StoneSettings settings, StoneSubOption option)
    {
        if (
            settings.GetOptionGradeWeight(stoneRarity, option.optionRarity) <= 0
            || !TryGetEntry(option.optionKey, out Entry? entry)
            || entry.weight <= 0
            || !TryGetBand(entry, option.optionRarity, out RarityValueBand band)
        )
            return false;
        if (
            option.optionKey != NormalizeOptionKey(entry.optionKey)
            || (option.statType, option.modifierType) != (entry.statType, entry.modifierType)
        )
            return false;
        (int least, int most) = StepsOf(band, StepOf(entry));
        float step = ToRuntimeModifierValue(entry.statType, entry.modifierType, StepOf(entry));
        float steps = MathF.Round(option.value / step);
        return steps >= least && steps <= most && MathF.Abs(option.value - steps * step) < step / 100;
    }

    static ItemRarity? PickGrade(ItemRarity stone, StoneSettings settings, IChance source)
    {
        ItemRarity[] grades = Enum.GetValues<ItemRarity>();
        int? place = Pick([.. grades.Select(grade => settings.GetOptionGradeWeight(stone, grade))], source);
        return place is { } picked ? grades[picked] : null;
    }

    Entry? PickEntry(ItemRarity grade, IChance source)
    {
        int? place = Pick([.. entries.Select(entry => HasBand(entry, grade) ? entry.weight : 0)], source);
        return place is { } picked ? entries[picked] : null;
    }

    /// <summary>Draws a place by the weights; null when all of them are 0.</summary>
    static int? Pick(ReadOnlySpan<float> weights, IChance source)
    {
        float sum = 0,
            passed = 0;
        foreach (float weight in weights)
            sum += Math.Max(0, weight);
        if (sum <= 0)
            return null;
        float target = sum * (float)source.NextDouble();
        int? last = null;
        for (int place = 0; place < weights.Length; place++)
        {
            if (weights[place] <= 0)
                continue;
            passed += weights[place];
            last = place;
            if (passed >= target)
                break;
        }
        return last;
    }

    static StoneSubOption Build(Entry entry, RarityValueBand band, IChance source) =>
        new()
        {
            optionKey = NormalizeOptionKey(entry.optionKey),
            statType = entry.statType,
            modifierType = entry.modifierType,
            optionRarity = band.rarity,
            value = ToRuntimeModifierValue(entry.statType, entry.modifierType, Roll(band, StepOf(entry), source)),
        };

    /// <summary>Plain attack comes in whole numbers.</summary>
    static float StepOf(Entry entry) =>
        entry is { statType: StatType.Attack, modifierType: ModifierType.Const } ? 1 : Tenth;

    static float Roll(RarityValueBand band, float step, IChance source)
    {
        (int least, int most) = StepsOf(band, step);
        return step * (least < most ? source.Next(least, most + 1) : least);
    }

    /// <summary>Halves go to the even number, so a band of less than a step may hold nothing but 0.</summary>
    static (int Least, int Most) StepsOf(RarityValueBand band, float step)
    {
        return (Steps(Math.Min(band.minValue, band.maxValue)), Steps(Math.Max(band.minValue, band.maxValue)));

        int Steps(float value) => (int)Math.Round((double)(value / step), MidpointRounding.ToEven);
    }

    public sealed class Entry : IChecked
    {
        public string optionKey = "";
        public StatType statType;
        public ModifierType modifierType;

        /// <summary>How likely the option is against others of its grade; 0 for never.</summary>
        public float weight;

        /// <summary>Other stats that the option raises as well.</summary>
        public List<StatType>? linkedStatTypes;
        public List<RarityValueBand>? valueBands;

        public void Check(ContentCheck check)
        {
            // No stone raises energy: it only fills the place of a stat, and would count if the effect were unknown.
            if (statType == StatType.Energy && EffectOf(optionKey) is null)
                check.Mistake($"{optionKey} is neither a stat nor an effect of {nameof(StoneSubOptionPool)}");
            foreach (ItemRarity grade in Enum.GetValues<ItemRarity>())
                if (!HasBand(this, grade))
                    check.Mistake(
                        $"{optionKey} has no band for {grade}, so a roll of that grade could fail",
                        nameof(valueBands)
                    );
        }
    }

    /// <summary>What an option may give in a grade, as players read it: 5 is 5 %.</summary>
    public struct RarityValueBand
    {
        public ItemRarity rarity;
        public float minValue,
            maxValue;
    }
}

/// <summary>What a stone does besides raising stats.</summary>
/// <param name="Text">The key of the words by which players read it.</param>
/// <param name="NamesAmount">Whether these are a whole sentence with the amount in it.</param>
public sealed record StoneEffect(string Text, bool NamesAmount);

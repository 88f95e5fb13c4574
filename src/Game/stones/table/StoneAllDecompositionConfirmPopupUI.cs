/*
 * Lets the player tick rarities, and shows how many stones and shards that comes to. The ticks
 * live in the key-value store, one number for each rarity, and the static methods read them from
 * there without the popup. OpenSelection copies the store into the toggles; from then on each
 * change is written back and counted again. An index into the toggles or counts is also the number
 * of the rarity.
 */
using Engine;

/// <summary>
/// Asks which rarities of stones are broken up together. Each tick is remembered on this device at once.
/// </summary>
public sealed class StoneAllDecompositionConfirmPopupUI : ConfirmPopupUI
{
    const string PrefsKeyPrefix = "Stone.AllDecompose.Rarity.";

    /// <summary>By rarity, from common on. <see cref="counts"/> says how many stones each has.</summary>
    public required Toggle[] rarities;
    public required Text[] counts;
    public required Text shards;

    public static bool IsRaritySelectedInPrefs(ItemRarity rarity) =>
        Enum.IsDefined(rarity) && Game.Of<KeyValueStore>().GetInt($"{PrefsKeyPrefix}{(int)rarity}") == 1;

    public static List<int> GetSelectedRaritiesFromPrefs() =>
        [.. Enum.GetValues<ItemRarity>().Where(IsRaritySelectedInPrefs).Select(static rarity => (int)rarity)];

    public void OpenSelection(Action onConfirmBatch)
    {
        InitializeIfNeeded();
        // Set without telling, so that loading the ticks doesn't write them back and count anew
        // for each toggle.
        for (int i = 0; i < rarities.Length; i++)
            rarities[i].Set(IsRaritySelectedInPrefs((ItemRarity)i), tell: false);
        ShowCounts();
        Open(onConfirmBatch, null);
    }

    protected override void Created()
    {
        base.Created();
        for (int i = 0; i < rarities.Length; i++)
        {
            // A copy for the handler: it would otherwise see the loop's final i, and write to a
            // key past the last rarity.
            int rarity = i;
            rarities[i].Changed += isSet =>
            {
                KeyValueStore kept = Game.Of<KeyValueStore>();
                kept.SetInt($"{PrefsKeyPrefix}{rarity}", isSet ? 1 : 0);
                kept.Flush();
                ShowCounts();
            };
        }
    }

    /// <summary>
    /// Counts unprotected stones only, and adds up the ticked ones: 3 stones worth 5 shards each
    /// add 15. With a sum of 0 the confirm button is set to only refuse.
    /// </summary>
    void ShowCounts()
    {
        var worth = Game.Of<Content>().Get<StoneBag>(StoneBag.ResourceName);
        int sum = 0;
        for (int i = 0; i < counts.Length; i++)
        {
            var rarity = (ItemRarity)i;
            int count = StoneManager.Instance.Inventory.Count(stone =>
                stone.CurrentRarity == rarity && !stone.IsProtected
            );
            counts[i].Value = AnimatedCurrencyDisplay.FormatNumber(count);
            if (rarities[i].isSet)
                sum += count * worth.ShardsOf(rarity);
        }
        shards.Show("stone.shards", AnimatedCurrencyDisplay.FormatNumber(sum));
        confirmButton.Object.Need<ButtonFace>().OnlyRefuses = sum == 0;
    }
}

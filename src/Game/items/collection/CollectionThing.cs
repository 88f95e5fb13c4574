/*
 * Draws the details of one bag entry, or a blank state when there is none. CollectionUI calls Show
 * whenever its selection or the bag is redrawn, so the same entry often comes again. Show keeps
 * the entry, and Update reads it in each step to keep the countdown of an expiring batch current.
 */
using Engine;
using OutGame.Backend;

/// <summary>Shows the chosen thing with a light behind it, and says what it is good for.</summary>
public sealed class CollectionThing : Component
{
    const float HopSeconds = 0.22f,
        HopFrom = 0.7f,
        Light = 0.4f;

    public required Image icon,
        light;

    /// <summary>Seen while nothing is chosen.</summary>
    public required SceneObject nothing;
    public required Text selectedItemName,
        selectedItemRarity,
        selectedItemDescription,
        use,
        count,
        timeLeft;
    public required SceneObject label,
        clock;

    /// <summary>The colours of the light, by rarity.</summary>
    public required Color[] colors;

    CollectionEntry? _shown;
    TimeLeft? _toldTime;

    public void Show(CollectionEntry? entry)
    {
        // Must be worked out before _shown is overwritten. IsSameAs compares item and batch id, so
        // a new count or a refilled bag doesn't replay the hop, while another batch of the same
        // item does.
        bool isOther = entry is not null && !entry.IsSameAs(_shown);
        _shown = entry;
        icon.Object.IsOn = label.IsOn = entry is not null;
        nothing.IsOn = entry is null;
        clock.IsOn = entry?.TimedBatchId is not null;
        if (entry is null)
        {
            light.tint = Color.White.WithAlpha(0);
            return;
        }
        Item item = entry.Item;
        icon.picture = item.itemIcon;
        light.tint = colors[(int)item.displayRarity].WithAlpha(Light);
        selectedItemName.WriteBy(() => EquipmentNames.Of(item));
        selectedItemRarity.WriteBy(static () => Game.Of<Texts>().Get("UI_CurrencyCategory_Name"));
        selectedItemDescription.WriteBy(() =>
            UiLocalizationHelper.Read(item.localizedDescription) ?? Game.Of<Texts>().Get("UI_NoDescription_Info")
        );
        use.WriteBy(() => item.use?.WriteOut() ?? "");
        count.Show("UI_CurrentlyOwn_Name", AnimatedCurrencyDisplay.FormatNumber(entry.Count));
        // Forgets the last written time, so that ShowTimeLeft writes at once for this entry
        // instead of waiting for the value to change.
        _toldTime = null;
        ShowTimeLeft();
        if (!isOther)
            return;
        Game.Tweens.Kill(icon.Object);
        icon.Object.LocalScale = new(HopFrom);
        icon.Object.ScaleTo(1, HopSeconds).With(Ease.OutBack);
    }

    protected override void Update() => ShowTimeLeft();

    /// <summary>Writes the time only when its text changes.</summary>
    void ShowTimeLeft()
    {
        // Things without a batch have no end time, and Show has already hidden their clock.
        if (_shown?.Batch is not { } batch)
            return;
        long left = batch.expiresAtMs - TimedChocolateService.NowMs;
        TimeLeft read = new(left);
        if (read == _toldTime)
            return;
        _toldTime = read;
        WriteTimeLeft(left);
    }

    /// <summary>A lambda in <see cref="ShowTimeLeft"/> would allocate in each step.</summary>
    void WriteTimeLeft(long left) => timeLeft.WriteBy(() => TimedChocolateService.FormatRemaining(left));
}

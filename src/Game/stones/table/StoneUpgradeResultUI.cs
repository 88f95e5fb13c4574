using Audio.SFX;
using Engine;

/// <summary>
/// Shows that a stone has reached the next rarity: it turns around in the light, comes back as the new stone, and its
/// new line appears.
/// </summary>
public sealed class StoneUpgradeResultUI : Component
{
    const float TurnSeconds = 0.8f,
        LineAfterSeconds = 0.9f,
        SparksAfterSeconds = 0.6f;

    public required Button dimCloseButton,
        doneButton;
    public required LargeStone stone;
    public required Text itemNameText;
    public required StoneMainStats stats;
    public required StoneSubOptionRowUI newLine;

    public required ToolSparks sparks;

    /// <summary>The light around a unique, a legendary and a mythic stone. Lower ones have none.</summary>
    public required SceneObject fxCombine4,
        fxCombine5,
        fxCombine6;

    public void Show(StoneInstance risen)
    {
        // Switched off first: if the last result is still open, its sparks and its fire would come into this one.
        Object.IsOn = false;
        Object.IsOn = true;
        ItemRarity rarity = risen.CurrentRarity;
        itemNameText.WriteBy(() => StoneWords.Of(risen.Data));
        stats.Show(risen.Data);
        fxCombine4.IsOn = rarity == ItemRarity.Unique;
        fxCombine5.IsOn = rarity == ItemRarity.Legend;
        fxCombine6.IsOn = rarity == ItemRarity.Mythic;
        newLine.BindFilled(risen.SubOptions[^1], enableOptionLock: false);
        newLine.Fire.Hide();
        stone.Turn(rarity - 1, rarity, TurnSeconds);
        Sfx.Play(SfxId.UI_EquipGacha_UpgradeSuccess3);
        After(SparksAfterSeconds, sparks.Fly);
        After(LineAfterSeconds, () => newLine.Fire.Burn(isRare: true));
    }

    public void Hide() => Object.IsOn = false;

    protected override void Created()
    {
        dimCloseButton.Authored += Close;
        doneButton.Authored += Close;
    }

    void Close()
    {
        Sfx.Play(SfxId.UI_PopupSmallClose);
        Hide();
    }
}

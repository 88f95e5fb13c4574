using System.Collections;
using Engine;

/// <summary>Which language the game speaks. Those in which something is still missing are not shown.</summary>
public sealed class SettingsLanguagePopup : PopupUI
{
    readonly List<SlotUI> _languageSlots = [];

    protected override void Created()
    {
        base.Created();
        Object.GetAllInChildren(_languageSlots, alsoInactive: true);
        foreach (SlotUI slot in _languageSlots)
            slot.OnSlotClicked += Choose;
    }

    protected override void Enabled()
    {
        base.Enabled();
        foreach (SlotUI slot in _languageSlots)
            slot.Object.IsOn = Game.Of<Texts>().Languages.Contains(PreferredLanguage.CodeOf(slot.language));
        Mark(PreferredLanguage.Current);
    }

    void Choose(SlotUI chosen)
    {
        // The tap is answered at once: a page full of other words takes a moment.
        Mark(chosen.language);
        PreferredLanguage.Choose(chosen.language);
        Run(Co_MarkAgain());
    }

    IEnumerator Co_MarkAgain()
    {
        yield return null;
        Mark(PreferredLanguage.Current);
    }

    void Mark(LanguageType language)
    {
        foreach (SlotUI slot in _languageSlots)
            slot.SetCursor(slot.language == language);
    }
}

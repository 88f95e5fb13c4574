using System.Collections;
using Engine;

/// <summary>Lets the player choose a language. Languages in which texts are still missing aren't shown.</summary>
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
        // Marked at once, since it takes a moment to write all texts in another language.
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

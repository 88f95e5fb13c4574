/*
 * Fills the page with an entry's picture, title and story and slides it in; Hide starts a fade
 * that switches the object off only once it has completed.
 */
using System.Numerics;
using Engine;

/// <summary>A story to read, on a page of its own.</summary>
public sealed class CodexStory : Component
{
    const float TurnSeconds = 0.25f,
        TurnFrom = 300,
        LeaveSeconds = 0.12f,
        LeaveScale = 0.98f;

    public required CodexPicture stage;
    public required Text title,
        text;
    public required Button leave;

    public void Show(HeroDictionaryEntry entry)
    {
        stage.Show(entry);
        title.Show(entry.localizedTitle.Name);
        text.WriteBy(() => UiLocalizationHelper.Read(entry.localizedStory) ?? "");
        Object.IsOn = true;
        // Equal start and end scales leave only the slide and the fade, and undo the 0.98 that
        // Hide leaves behind.
        PageMotion.Reveal(Object.Need<Box>(), new Vector2(TurnFrom, 0), scale: 1, TurnSeconds);
    }

    public void Hide() => PageMotion.Leave(Object.Need<Box>(), LeaveScale, LeaveSeconds);

    protected override void Created() => leave.Authored += Hide;
}

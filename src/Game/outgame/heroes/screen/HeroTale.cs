/*
 * Looks up each of the entry's story keys and shows the texts as paragraphs parted by a blank
 * line.
 */
using Engine;

/// <summary>A hero's story.</summary>
public sealed class HeroTale : Component
{
    public required Text storyDescriptionText;

    public void Show(CharacterInfoEntry entry) =>
        storyDescriptionText.WriteBy(() => string.Join("\n\n", entry.storyDescription.Select(Game.Of<Texts>().Get)));
}

using System.Collections;
using System.Text.RegularExpressions;
using Audio.SFX;
using Engine;

/// <summary>Tells the player which curses are over, as soon as he can see his hero.</summary>
static partial class CurseRelief
{
    const string TemplateName = "relief",
        Words = "cards.curse_over";
    const float SecondsBetweenSigns = 0.3f;

    /// <summary>The hero; null while the player can't see him, or when he has fallen.</summary>
    static Player? SeenHero =>
        GameManager.Instance.IsRoomSeen && GameManager.Instance.ActivePlayer is { CurrentHp: > 0 } hero ? hero : null;

    /// <param name="after">
    /// The routine that still shows earlier curses. Their signs rise in the same place.
    /// </param>
    public static IEnumerator Co_Show(IReadOnlyList<KarmaNegativeEffect> over, Routine? after)
    {
        yield return after;
        Player? hero;
        while ((hero = SeenHero) is null)
            yield return null;
        // The run has ended meanwhile, and all its curses with it.
        if (!TakenCards.AreAllowed)
            yield break;
        Ref<Player> meant = hero;
        Pool.Get(Game.Of<Content>().Get<Template>(TemplateName), hero.Object.Position);
        Sfx.PlayAt(SfxId.Blessing_FloatAway, hero.Object.Position);
        // Without their names it might seem that all curses are over, or those on the board.
        string names = string.Join('\n', over.Select(InOneLine).Distinct());
        // Words over the hero would hide the foes that wait for him in the room.
        Game.Own<FirstNotes>().TellNews(Game.Of<Texts>().Format(Words, names));
        foreach (KarmaNegativeEffect curse in over)
        {
            if (meant.Now is null)
                yield break;
            CurseSign.Show(curse.sign, hero, isOver: true);
            yield return Wait.Seconds(SecondsBetweenSigns);
        }
    }

    /// <summary>
    /// The text of the curse's card in one line, without its icons and without lines of a single letter.
    /// </summary>
    static string InOneLine(KarmaNegativeEffect curse) =>
        string.Join(' ', Marks().Replace(curse.GetDescription(), "").Split('\n').Where(line => line.Length > 1));

    [GeneratedRegex("<.*?>")]
    private static partial Regex Marks();
}

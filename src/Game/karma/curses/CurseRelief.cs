using System.Collections;
using System.Text.RegularExpressions;
using Audio.SFX;
using Engine;

/// <summary>The hero breathes again: curses are over, and he reads which. It waits until he can be seen.</summary>
static partial class CurseRelief
{
    const string TemplateName = "relief",
        Words = "cards.curse_over";
    const float SecondsBetweenSigns = 0.3f,
        ReadingSeconds = 2;

    /// <summary>In cells, so that the signs rise below the words.</summary>
    const float WordsOffset = 2.35f;

    static bool IsHeroSeen =>
        !TransitionCanvasManager.Instance.IsCovered
        && !GameManager.Instance.onTransition
        && GameManager.Instance.ActivePlayer is { CurrentHp: > 0 };

    public static IEnumerator Co_Show(IReadOnlyList<KarmaNegativeEffect> over)
    {
        while (!IsHeroSeen)
            yield return null;
        if (GameManager.Instance.ActivePlayer is not { } hero)
            yield break;
        if (Game.Find<Content>()?.Find<Template>(TemplateName) is { } relief)
            Pool.Get(relief, hero.Object.Position);
        Sfx.PlayAt(SfxId.Blessing_FloatAway, hero.Object.Position);
        // Others may go on, and cursed slots have nothing to do with it.
        string names = string.Join('\n', over.Select(InOneLine).Distinct());
        InGameMessageManager.Instance.ShowPersistentMessage(
            Game.Of<Texts>().Format(Words, names),
            hero.Object,
            overrideOffset: WordsOffset
        );
        try
        {
            foreach (KarmaNegativeEffect curse in over)
            {
                if (!hero.IsAlive)
                    yield break;
                CurseSign.Show(curse.sign, hero, isOver: true);
                yield return Wait.Seconds(SecondsBetweenSigns);
            }
            yield return Wait.Seconds(ReadingSeconds);
        }
        finally
        {
            InGameMessageManager.InstanceOrNone?.HidePersistentMessage(hero.Object);
        }
    }

    /// <summary>As its card says it, but for the sign and a letter that stands for a number.</summary>
    static string InOneLine(KarmaNegativeEffect curse) =>
        string.Join(' ', Marks().Replace(curse.GetDescription(), "").Split('\n').Where(line => line.Length > 1));

    [GeneratedRegex("<.*?>")]
    private static partial Regex Marks();
}

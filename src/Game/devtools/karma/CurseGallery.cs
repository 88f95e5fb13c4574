using Engine;

/// <summary>Lays curses on the hero, one after the other: C the next one, beside those that he has. P lifts them all.</summary>
public sealed class CurseGallery : Tryout
{
    public required KarmaNegativeEffect[] curses;
    public required Text curseName;

    int _next;

    protected override void Created()
    {
        On("next curse", Key.C, Curse);
        On("no curses", Key.P, () => { if (GameManager.Instance?.ActivePlayer is { } hero) KarmaManager.Instance?.PurifyAllAcquiredNegativeKarma(hero); });
    }

    void Curse()
    {
        if (GameManager.Instance?.ActivePlayer is not { } hero) return;
        KarmaNegativeEffect curse = curses[_next++ % curses.Length];
        curseName.Value = curse.Name;
        KarmaManager.Instance?.ApplyFixedLoadoutEffect(curse, hero);
    }
}

using Engine;

/// <summary>One skill of a hero: its picture, when it happens, and what it does.</summary>
public sealed class HeroSkillRow : Component
{
    public required Image icon;
    public required Text when,
        what;
    public required SourceTagDisplay tags;

    public void Show(Picture? sign, string moment, string? about, Func<string, string> fill, BlessSourceTag brings)
    {
        icon.picture = sign;
        when.Show(moment);
        HeroWords.Show(what, about, fill);
        tags.Show(brings);
    }
}

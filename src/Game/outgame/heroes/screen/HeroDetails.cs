using System.Collections;
using Engine;

/// <summary>
/// All that is written about a hero, on four pages: what he can do, what each lamp gives, what he lends to others, and
/// his story.
/// </summary>
public sealed class HeroDetails : Component
{
    const int Skills = 2,
        Lamps = HeroPrices.MostBreakthroughs;

    public required Tabs tabs;
    public required ScrollView contentScrollRect;
    public required Group fade;

    /// <summary>Holds the lines of the page that is open.</summary>
    public required Box page;
    public required Template skillRow,
        growthRow,
        tale;

    /// <summary>Says whom a support helps.</summary>
    public required Box lent;
    public float tabContentFadeDuration = 0.08f;

    readonly List<Component> _lines = [];
    Routine? _turning;
    PlayerType? _hero;

    public InfoTab Tab { get; private set; }

    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    public void Show(PlayerType hero)
    {
        _hero = hero;
        // If a page is fading out, Co_Turn fills the next one afterwards. If nobody sees the page, Enabled does it
        // later.
        if (IsActive && _turning is not { HasEnded: false })
            Fill(hero);
    }

    /// <summary>Shows another hero once the old page has faded.</summary>
    public void ShowNext(PlayerType hero)
    {
        _hero = hero;
        BeginTabTransition(InfoTab.Skill);
    }

    public void SetTab(InfoTab tab)
    {
        Mark(tab);
        if (!IsActive || _hero is not { } hero)
            return;
        Fill(hero);
        contentScrollRect.Part = 0;
    }

    /// <summary>Turns to a page. If several are asked for quickly, only the last one is shown.</summary>
    public void BeginTabTransition(InfoTab tab)
    {
        _turning?.Stop();
        Mark(tab);
        if (IsActive && tabContentFadeDuration > 0)
            _turning = Run(Co_Turn());
        else
            SetTab(tab);
    }

    protected override void Created() =>
        tabs.Chosen += tab =>
        {
            if (tab != (int)Tab)
                BeginTabTransition((InfoTab)tab);
        };

    protected override void Enabled() => SetTab(Tab);

    protected override void Disabled()
    {
        Game.Tweens.Kill(fade);
        fade.alpha = 1;
        fade.isLocked = false;
        fade.letsThrough = false;
    }

    void Mark(InfoTab tab)
    {
        Tab = tab;
        tabs.Choose((int)tab);
    }

    IEnumerator Co_Turn()
    {
        fade.isLocked = true;
        fade.letsThrough = true;
        yield return FadeTo(0);
        SetTab(Tab);
        yield return null;
        yield return FadeTo(1);
        fade.isLocked = false;
        fade.letsThrough = false;
    }

    /// <summary>Fades the page, from where an earlier turn was broken off.</summary>
    Tween FadeTo(float alpha)
    {
        Game.Tweens.Kill(fade);
        return Game
            .Tweens.ValueTo(fade, () => fade.alpha, value => fade.alpha = value, alpha, tabContentFadeDuration)
            .With(Ease.Linear)
            .InRealTime();
    }

    void Fill(PlayerType hero)
    {
        PlayerData record = Heroes.GetPlayerByType(hero)!; // Each hero has a record.
        var entry = new CharacterInfoEntry(record);
        Player player = record.prefab.Need<Player>();
        lent.Object.IsOn = Tab == InfoTab.Support;
        switch (Tab)
        {
            case InfoTab.Skill:
                List<HeroSkillRow> skills = Lines<HeroSkillRow>(skillRow, Skills);
                skills[0]
                    .Show(
                        record.passiveIcon,
                        "hero.passive",
                        entry.passiveDescription,
                        player.GetPassiveDescription,
                        entry.passiveSourceTags
                    );
                skills[1]
                    .Show(
                        record.activeIcon,
                        HeroRecords.ChargesSkill(hero) ? "hero.active" : "hero.holding",
                        entry.activeDescription,
                        player.GetActiveDescription,
                        entry.activeSourceTags
                    );
                break;
            case InfoTab.Blooming:
                ShowGrowth(hero, entry, player);
                break;
            case InfoTab.Support:
                ShowLent(hero, entry);
                break;
            default:
                Lines<HeroTale>(tale, 1)[0].Show(entry);
                break;
        }
    }

    void ShowGrowth(PlayerType hero, CharacterInfoEntry entry, Player player)
    {
        (int level, bool isWon) = Progress(hero);
        List<HeroGrowthRow> rows = Lines<HeroGrowthRow>(growthRow, Lamps);
        for (int i = 0; i < rows.Count; i++)
        {
            int lamp = i + 1;
            rows[i]
                .Show(
                    entry.GetBreakthroughDescription(lamp),
                    text => player.GetBreakthroughDescription(lamp, text),
                    entry.GetBreakthroughSourceTags(lamp),
                    lamp <= level,
                    isWon && lamp == level + 1
                );
        }
    }

    /// <summary>
    /// Lists what the hero lends to others: more with each lamp. The lines don't add up, so only the one that counts
    /// now is lit. For a hero who lends nothing, one line says so.
    /// </summary>
    void ShowLent(PlayerType hero, CharacterInfoEntry entry)
    {
        (int level, bool isWon) = Progress(hero);
        List<HeroGrowthRow> rows = Lines<HeroGrowthRow>(growthRow, entry.CanLend ? Lamps + 1 : 1);
        for (int i = 0; i < rows.Count; i++)
        {
            float value = entry.GetSupportPassiveValue(i);
            rows[i]
                .Show(
                    entry.GetSupportPassiveDescription(i),
                    text => Texts.Fill(text, value),
                    default,
                    isWon && i == Math.Min(level, rows.Count - 1),
                    isNext: false
                );
            // The first line needs no lamp, and a lit one would say that there is one already.
            rows[i].lamp.Object.IsOn = i > 0;
        }
    }

    static (int Level, bool IsWon) Progress(PlayerType hero)
    {
        CharacterProgressSave known = SaveLoadDataManager.Instance.GetCharacterProgress(hero);
        return (known.breakthroughLevel, known.isUnlocked);
    }

    /// <summary>The lines of the page. They are only made anew when their kind or number has changed.</summary>
    List<T> Lines<T>(Template template, int count)
        where T : Component
    {
        if (_lines.Count != count || _lines[0] is not T)
        {
            foreach (Component line in _lines)
                line.Object.Destroy();
            _lines.Clear();
            for (int i = 0; i < count; i++)
                _lines.Add(template.Copy(page.Object).Need<T>());
        }
        return [.. _lines.Cast<T>()];
    }
}

public enum InfoTab
{
    Skill = 0,
    Blooming = 1,
    Support = 2,
    Story = 3,
}

using System.Collections;
using Engine;

public enum InfoTab
{
    Skill = 0,
    Blooming = 1,
    Support = 2,
    Story = 3,
}

/// <summary>All that is written about a hero, on four pages: what he can do, what each lamp gives, what he lends to others, and his story.</summary>
public sealed class HeroDetails : Component
{
    const int Levels = 5;

    public required Tabs tabs;
    public required ScrollView contentScrollRect;
    public required Group fade;
    /// <summary>In the order of <see cref="InfoTab"/>.</summary>
    public required Box[] contents;
    public required HeroSkillRow passive, active;
    public required Text storyDescriptionText;
    public required Template growthRow;
    public float tabContentFadeDuration = 0.08f;

    readonly List<HeroGrowthRow> _growth = [], _lent = [];
    Routine? _turning;
    PlayerType _pending = PlayerType.Total;

    public InfoTab Tab { get; private set; }

    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;

    public void Show(PlayerType hero)
    {
        Prepare();
        PlayerData? record = DataManager.InstanceOrNone?.PlayerDB?.GetPlayerByType(hero);
        CharacterInfoEntry? entry = DataManager.InstanceOrNone?.PlayerDB?.characterStringDatabase.GetEntry(hero);
        Player? player = record?.prefab.Get<Player>();
        int level = Save?.GetCharacterProgress(hero).breakthroughLevel ?? 0;
        bool isWon = Save?.GetCharacterProgress(hero).isUnlocked == true;
        passive.Show(record?.passiveIcon, "hero.passive", entry?.passiveDescription, player is null ? null : player.GetPassiveDescription, entry?.passiveSourceTags ?? default);
        active.Show(record?.activeIcon, HeroRecords.ChargesSkill(hero) ? "hero.active" : "hero.holding", entry?.activeDescription, player is null ? null : player.GetActiveDescription, entry?.activeSourceTags ?? default);
        for (int i = 0; i < _growth.Count; i++)
        {
            int lamp = i + 1;
            _growth[i].Show(entry?.GetBreakthroughDescription(lamp), player is null ? null : text => player.GetBreakthroughDescription(lamp, text), entry?.GetBreakthroughSourceTags(lamp) ?? default, lamp <= level, isWon && lamp == level + 1);
        }
        // Who lends nothing says so once.
        for (int i = 0; i < _lent.Count; i++)
        {
            float value = entry?.GetSupportPassiveValue(i) ?? 0;
            _lent[i].Object.IsOn = i == 0 || entry?.CanLend == true;
            _lent[i].Show(entry?.GetSupportPassiveDescription(i), text => string.Format(System.Globalization.CultureInfo.InvariantCulture, text, value), default, isWon && i <= level, isNext: false);
        }
        HeroWords.Show(storyDescriptionText, entry?.storyDescription, isLit: false);
    }

    /// <summary>Once the old page has faded.</summary>
    public void ShowNext(PlayerType hero)
    {
        _pending = hero;
        BeginTabTransition(InfoTab.Skill);
    }

    public void SetTab(InfoTab tab)
    {
        Tab = tab;
        if (!tabs.All[(int)tab].isSet) tabs.Choose((int)tab);
        for (int i = 0; i < contents.Length; i++) contents[i].Object.IsOn = i == (int)tab;
        contentScrollRect.content = contents[(int)tab];
        contentScrollRect.Part = default;
    }

    /// <summary>The last one that was asked for is the one that is seen.</summary>
    public void BeginTabTransition(InfoTab tab)
    {
        Tab = tab;
        if (!tabs.All[(int)tab].isSet) tabs.Choose((int)tab);
        _turning?.Stop();
        if (!IsActive || tabContentFadeDuration <= 0) Turn(tab);
        else _turning = Run(Co_Turn(tab));
    }

    protected override void Created()
    {
        tabs.Chosen += tab => { if (tab != (int)Tab) BeginTabTransition((InfoTab)tab); };
        SetTab(InfoTab.Skill);
    }

    protected override void Disabled()
    {
        (fade.alpha, fade.isLocked, fade.letsThrough) = (1, false, false);
        (_turning, _pending) = (null, PlayerType.Total);
    }

    /// <summary>It is filled before it is first seen.</summary>
    void Prepare()
    {
        for (int level = _lent.Count; level <= Levels; level++)
        {
            if (level > 0) _growth.Add(Make(InfoTab.Blooming));
            _lent.Add(Make(InfoTab.Support));
        }
    }

    HeroGrowthRow Make(InfoTab tab) => growthRow.Copy(contents[(int)tab].Object).Get<HeroGrowthRow>() ?? throw new InvalidOperationException($"{growthRow} has no {nameof(HeroGrowthRow)}.");

    IEnumerator Co_Turn(InfoTab tab)
    {
        (fade.isLocked, fade.letsThrough) = (true, true);
        yield return FadeTo(0);
        Turn(tab);
        yield return null;
        yield return FadeTo(1);
        (fade.isLocked, fade.letsThrough) = (false, false);
        _turning = null;
    }

    void Turn(InfoTab tab)
    {
        PlayerType hero = _pending;
        _pending = PlayerType.Total;
        if (HeroRecords.IsHero(hero)) Show(hero);
        SetTab(tab);
    }

    /// <summary>From where an earlier turn was broken off.</summary>
    Tween FadeTo(float alpha)
    {
        Game.Tweens.Kill(fade);
        return Game.Tweens.ValueTo(fade, () => fade.alpha, value => fade.alpha = value, alpha, tabContentFadeDuration).With(Ease.Linear).InRealTime();
    }
}

/*
 * Shows one achievement at a time, with two buttons that step through the list and wrap around at
 * its ends. Load builds the list and has to run before Write, which takes the chosen entry from
 * it. AchievementCheat does the counting in a task of its own.
 */
using Engine;

/// <summary>Lets one more count for any achievement, to see what comes of it.</summary>
public sealed class AchievementsPage : CheatPage
{
    readonly AchievementCheat _cheat = new();
    List<Achievement> _all = [];
    int _chosen;

    public override CheatCategory Category => CheatCategory.Achievements;

    public override void Load() =>
        _all = [
            .. AchievementManager.Instance.All.Where(static one =>
                !AchievementCheat.IsExcludedAchievementCheatType(one.counts)
            ),
        ];

    public override void Write(CheatPanel panel)
    {
        panel.Title("cheat.achievements");
        panel.Note("cheat.achievements.about");
        // Read before the step buttons, so the rest of this writing still shows and counts for the
        // old choice. The new one appears with the next writing.
        Achievement chosen = _all[_chosen];
        AchievementManager achievements = AchievementManager.Instance;
        panel.Group("cheat.achievements.chosen", NameOf(chosen), chosen.id, _chosen + 1, _all.Count);
        panel.Across(2);
        // Adding the count first keeps the index from going below zero: of 10 achievements, 0
        // leads to (0 + 10 - 1) % 10 = 9.
        if (panel.Button("cheat.achievements.before"))
            _chosen = (_chosen + _all.Count - 1) % _all.Count;
        if (panel.Button("cheat.achievements.next"))
            _chosen = (_chosen + 1) % _all.Count;
        panel.Across(1);
        panel.Line("cheat.achievements.now", achievements.GetTotalProgress(chosen.counts));
        if (AchievementCheat.IsAuthorityBackedAchievementType(chosen.counts))
            panel.Note("cheat.achievements.here");
        if (panel.Button("cheat.achievements.add"))
            _cheat.Add(achievements, chosen, NameOf(chosen)).Watch("counting for an achievement");
    }

    static string NameOf(Achievement achievement) => Game.Of<Texts>().Format(achievement.title, achievement.chapter);
}

using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>Shows the lines of a new roll, which appear one after the other in a burst of fire.</summary>
public sealed class RolledLines : Component
{
    const float LineSeconds = 0.08f;

    public required StoneSubOptionRowUI[] rows;

    /// <summary>The cover is seen until something was rolled, and the glow from then on.</summary>
    public required SceneObject cover,
        glow;

    /// <summary>A golden frame that recommends the new lines, seen if they aren't worse than the old ones.</summary>
    public required SceneObject gold;
    public required ToolSparks sparks;
    public required SoundClip tone;

    /// <summary>The pitch of <see cref="tone"/> for each rarity of a line.</summary>
    public required float[] pitches;

    Routine? _reveal;

    /// <summary>The line was locked, and stays as it is.</summary>
    public static bool IsKept(PendingReroll roll, int line) => line < roll.locks.Count && roll.locks[line];

    /// <param name="roll">Null while there is nothing to choose.</param>
    /// <param name="isNew">The lines haven't been seen yet, so they appear one after the other.</param>
    public void Show(StoneInstance stone, PendingReroll? roll, bool isNew)
    {
        _reveal?.Stop();
        (cover.IsOn, glow.IsOn) = (roll is null, roll is not null);
        if (roll is null)
        {
            gold.IsOn = false;
            foreach (StoneSubOptionRowUI row in rows)
                row.BindHidden();
            return;
        }
        gold.IsOn = Grades(roll.options) >= Grades(stone.SubOptions);
        for (int i = 0; i < rows.Length; i++)
            if (i < roll.options.Count)
                ShowLine(rows[i], stone, roll, i, isNew);
            else
                rows[i].BindLocked();
        if (isNew)
            _reveal = Run(Co_Reveal(stone, roll));
    }

    static void ShowLine(StoneSubOptionRowUI row, StoneInstance stone, PendingReroll roll, int line, bool isNew)
    {
        row.BindFilled(roll.options[line], enableOptionLock: false);
        row.SetCoverVisible(IsKept(roll, line));
        if (IsKept(roll, line))
            return;
        if (isNew)
            row.Fire.Hide();
        else if (IsRare(stone, roll.options[line]))
            row.Fire.Burn(isRare: true);
    }

    IEnumerator Co_Reveal(StoneInstance stone, PendingReroll roll)
    {
        sparks.Fly();
        for (int i = 0; i < roll.options.Count && i < rows.Length; i++)
        {
            if (IsKept(roll, i))
                continue;
            yield return Wait.RealSeconds(LineSeconds);
            StoneSubOption line = roll.options[i];
            rows[i].Fire.Burn(IsRare(stone, line));
            Sfx.PlayClipAt(tone, default, pitch: pitches[(int)line.optionRarity]);
        }
    }

    static int Grades(IEnumerable<StoneSubOption> lines) => lines.Sum(static line => (int)line.optionRarity);

    /// <summary>Whether the line is among the best that this stone can roll.</summary>
    static bool IsRare(StoneInstance stone, StoneSubOption line) =>
        line.optionRarity >= ItemRarity.Rare
        && (line.optionRarity >= stone.CurrentRarity || line.optionRarity >= ItemRarity.Legend);
}

using System.Globalization;
using Audio.SFX;
using Engine;

/// <summary>The numbers of a run. They come in and count up one after the other.</summary>
public sealed class ResultNumbers : Component
{
    const float FirstSeconds = 0.1f,
        EachSeconds = 0.26f,
        CountSeconds = 0.4f,
        PopSeconds = 0.22f;

    public required Text floor,
        time,
        kills,
        gold;

    /// <summary>The karma of the run, which only a defeat shows.</summary>
    public Text? karma;

    Sequence? _coming;

    public void Show(RunTally tally)
    {
        Stop();
        Sequence coming = _coming = Game.Tweens.Sequence(this);
        int place = 0;
        Count(coming, floor, tally.Floor, tally.WriteFloor, ref place);
        Count(coming, time, tally.PlaySeconds, Duration, ref place);
        Count(coming, kills, tally.Kills, Grouped, ref place);
        // Before Zeriz has come, nobody could have spent it, and to read of it would only hurt.
        bool isSpendable = SaveLoadDataManager.Instance.IsDeathTutorialDone;
        RowOf(gold).IsOn = isSpendable;
        if (isSpendable)
            Count(coming, gold, tally.Gold, Grouped, ref place);
        if (karma is not null)
            Count(coming, karma, tally.Karma, Grouped, ref place);
        coming.InRealTime();
    }

    public static string Duration(long seconds) =>
        seconds < 3600
            ? string.Create(CultureInfo.InvariantCulture, $"{seconds / 60}:{seconds % 60:00}")
            : string.Create(Texts.Writing, $"{seconds / 3600:N0}:{seconds / 60 % 60:00}:{seconds % 60:00}");

    public static string Grouped(long number) => number.ToString("N0", Texts.Writing);

    protected override void Disabled() => Stop();

    void Stop()
    {
        _coming?.Kill();
        _coming = null;
    }

    static SceneObject RowOf(Text label) => label.Object.Parent!; // Holds the icon and the name of the number as well.

    static void Count(Sequence coming, Text label, long value, Func<long, string> write, ref int place)
    {
        SceneObject row = RowOf(label);
        float start = FirstSeconds + EachSeconds * place++;
        Group group = row.Need<Group>();
        (group.alpha, row.LocalScale) = (0, new(0.8f));
        label.Value = write(0);
        coming.Insert(
            start,
            label.Game.Tweens.Run(group, PopSeconds / 2, part => group.alpha = part).With(Ease.Linear)
        );
        coming.Insert(start, row.ScaleTo(1, PopSeconds).With(Ease.OutBack));
        coming.Insert(
            start,
            label
                .Game.Tweens.Run(label, CountSeconds, part =>
                    label.Value = write((long)Math.Round(value * (double)part))
                )
                .With(Ease.OutCubic)
                .OnCompleted(() => Sfx.PlayUI(SfxId.UI_Toggle))
        );
    }
}

/*
 * Pins down the rules of a rhythm chart: which notes are valid together, how beats turn into
 * seconds, where a foe stands at a given beat, how a shortened copy is made and which foes become
 * skeletons. The small charts come from Songs.Chart, with a beat every half second from 0 to 39.5
 * s in a 40 s clip, so beat 8 is at 4 s. Rules are tested twice, through ValidateOrThrow on an
 * object and through the content reader on a planted JSON file, where the reported line matters
 * too.
 */
using Xunit;

public sealed class MoonCollectRhythmChartTests
{
    /// <summary>
    /// A foe needs seven beats to arrive, so beat 7 is the earliest and 6.9 is refused. A fast one
    /// needs half of that: due at 8 it appears at 4.5, behind the foe due at 10, and would have to
    /// overtake it. A second strike may come up to one whole beat after the first, as in "11 Down
    /// double 12", but not at the same beat and not at 9.1 after 8.
    /// </summary>
    [Theory]
    [InlineData(null, "7 Up", "8 Up", "9 Left fast", "10 Up double", "11 Down double 12")]
    [InlineData("채보는 소환 이후", "6.9 Up")]
    [InlineData("채보는 소환 이후", "8 Up", "8 Down")]
    [InlineData("채보는 소환 이후", "79 Up")]
    [InlineData("두 번 타격과 빠른 접근은", "8 Up fast double")]
    [InlineData("후속 타격은", "8 Up double 8")]
    [InlineData("후속 타격은", "8 Up double 9.1")]
    [InlineData("0/1가 추월하거나", "8 Up", "8.5 Up")]
    [InlineData("0/1가 추월하거나", "8 Up fast", "10 Up")]
    [InlineData("스켈레톤 대기 중 0/1", "8 Up double", "9 Up")]
    [InlineData("채보가 없습니다")]
    public void A_chart_says_what_is_wrong_with_it(string? mistake, params string[] notes)
    {
        MoonCollectRhythmChart chart = Songs.Chart(notes).WithRoles();
        if (mistake is null)
            chart.ValidateOrThrow();
        else
            Assert.Contains(mistake, Assert.Throws<InvalidOperationException>(chart.ValidateOrThrow).Message);
    }

    [Fact]
    public void Its_beats_must_be_enough_and_lie_inside_the_song()
    {
        // A foe due at beat 7 needs ten entries in the table; with nine it is refused.
        MoonCollectRhythmChart chart = Songs.Chart("7 Up");
        chart.beatTimes = chart.beatTimes[..10];
        chart.ValidateOrThrow();
        chart.beatTimes = chart.beatTimes[..9];
        Assert.Contains("설정 누락", Assert.Throws<InvalidOperationException>(chart.ValidateOrThrow).Message);
        // Each value replaces the last of ten beats: 0.5 breaks the rising order, 40 is the very
        // end of the clip and so no longer inside, and NaN compares with nothing.
        foreach (float wrong in new[] { 0.5f, 40, float.NaN })
        {
            chart.beatTimes = [.. Enumerable.Range(0, 10).Select(beat => beat == 9 ? wrong : beat / 2f)];
            Assert.Contains(
                "오름차순 박자 시간표",
                Assert.Throws<InvalidOperationException>(chart.ValidateOrThrow).Message
            );
        }
    }

    [Fact]
    public void Beats_and_seconds_lead_to_each_other_also_beyond_the_table()
    {
        MoonCollectRhythmChart chart = Songs.Chart("8 Up");
        // The spacing is uneven on purpose. Between entries the time is interpolated, so beat 0.5
        // is at 1.25 s; outside them the nearest gap of 0.5 s goes on, so beat -2 is at 0 s and
        // beat 5 at 4 s.
        chart.beatTimes = [1, 1.5f, 2.5f, 3];
        Assert.Equal((1.25, 0, 4), (chart.TimeAtBeat(0.5f), chart.TimeAtBeat(-2), chart.TimeAtBeat(5)));
        Assert.Equal(2, chart.BeatAtTime(2.5));
        Assert.Equal(-2, chart.BeatAtTime(0));
        Assert.Equal(5, chart.BeatAtTime(4));
        Assert.Equal(1.5f, chart.BeatAtTime(2));
    }

    [Fact]
    public void A_foe_hops_a_cell_a_beat_a_quick_one_two_and_a_skeleton_waits()
    {
        MoonCollectRhythmChart chart = Songs.Chart("8 Up", "10 Left fast", "12 Down double");
        // Seven beats before 8, and for the fast one three and a half before 10.
        Assert.Equal((1, 6.5f), (chart.SpawnBeat(0), chart.SpawnBeat(1)));
        // Before it appears a foe is held at 8 cells. From beat 1 it loses one a beat, so 3.5
        // beats later 4.5 are left, at its hit beat 1, and a beat after that 0.
        Assert.Equal(8, chart.RemainingCells(0, 0));
        Assert.Equal(4.5f, chart.RemainingCells(0, 4.5f));
        Assert.Equal(1, chart.RemainingCells(0, 8));
        Assert.Equal(0.5f, chart.RemainingCells(0, 8.5f));
        Assert.Equal(0, chart.RemainingCells(0, 9));
        Assert.Equal(8, chart.RemainingCells(1, 6.5f));
        // The fast foe covers two cells a beat: 1.5 beats after 6.5 it has gone 3 of its 8.
        Assert.Equal(5, chart.RemainingCells(1, 8));
        Assert.Equal(1, chart.RemainingCells(1, 10));
        // After its first strike at 12 the skeleton still stands one cell away at 12.5, and only
        // then comes on, half a cell by 13.
        Assert.Equal(1, MoonCollectDoubleHitPattern.RemainingCells(chart, true, 2, 12.5f));
        Assert.Equal(0.5f, MoonCollectDoubleHitPattern.RemainingCells(chart, true, 2, 13));
    }

    [Fact]
    public void A_play_gets_a_copy_without_foes_in_its_last_seconds()
    {
        // The foes are due at 4, 17, 17.5 and 25 s. In a play of 20 s the one at 17 s stays and
        // the one at 17.5 s is dropped.
        MoonCollectRhythmChart chart = Songs.Chart("8 Up", "34 Left", "35 Up", "50 Right"),
            copy = chart.CreateShortVersion(20);
        Assert.Equal((20.0, 2, 4), (copy.PlaybackDuration, copy.notes.Length, chart.notes.Length));
        // The notes are copied too, so changing a play leaves the chart it came from as it was.
        copy.notes[0].oppositeHit = true;
        Assert.False(chart.notes[0].oppositeHit);
        // The clip's 40 s are the upper limit. A play of 5 s would lose even the foe at 4 s, and a
        // chart without foes is refused.
        Assert.Equal(40.0, chart.CreateShortVersion(200).PlaybackDuration);
        Assert.Throws<InvalidOperationException>(() => chart.CreateShortVersion(5));
    }

    [Fact]
    public void Skeletons_are_chosen_where_their_lane_is_free_and_not_too_often()
    {
        // One foe a beat from 8 to 67, changing lanes every two beats: 8 and 9 Up, 10 and 11 Left,
        // and so on.
        MoonCollectRhythmChart chart = Songs.Chart([
            .. Enumerable.Range(8, 60).Select(beat => $"{beat} {(beat / 2 % 2 == 0 ? "Up" : "Left")}"),
        ]);
        Assert.DoesNotContain(true, MoonCollectDoubleHitPattern.Build(chart, 2, -1));
        int[] chosen = Chosen(level: 3);
        // The first spawn is at a quarter of the song, and the second of two on a lane has room behind it.
        Assert.Equal(27, chart.notes[chosen[0]].hitBeat);
        // Note numbers rise by one a beat here, so skeletons are 24 to 28 beats, or 12 to 14 s,
        // apart.
        Assert.All(chosen.Skip(1).Zip(chosen), pair => Assert.InRange(pair.First - pair.Second, 24, 28));
        Assert.True(Chosen(level: 5).Length > Chosen(level: 4).Length && Chosen(level: 4).Length > chosen.Length);
        // A note that brings the heart cannot be a skeleton as well, even if it would otherwise be
        // the first choice.
        Assert.DoesNotContain(chosen[0], Chosen(level: 3, heart: chosen[0]));

        int[] Chosen(int level, int heart = -1) =>
            [
                .. MoonCollectDoubleHitPattern
                    .Build(chart, level, heart)
                    .Index()
                    .Where(one => one.Item)
                    .Select(one => one.Index),
            ];
    }

    [Theory]
    [InlineData("8.1 Down", "\"8.1 Down\" lands less than 0.12 s after the one before")]
    [InlineData("8 Down", "\"8 Down\" must land after the foe before")]
    [InlineData("9.5 Up double 11", "\"9.5 Up double 11\" needs its second strike within a beat")]
    [InlineData("8.5 Up", "\"8.5 Up\" comes within a cell of \"8 Up\"")]
    [InlineData("9 North", "expected a beat and a lane such as \"12 Up\"")]
    public void Wrong_content_is_told_with_its_line(string note, string mistake)
    {
        ContentMistake found = MistakeIn($"\"8 Up\",\n\"{note}\"");
        Assert.Equal(5, found.Line);
        Assert.Contains(mistake, found.Text);
    }

    [Fact]
    public void A_chart_without_notes_is_told_at_their_list()
    {
        ContentMistake found = MistakeIn("");
        Assert.Equal(3, found.Line);
        Assert.Contains("no foe", found.Text);
    }

    static ContentMistake MistakeIn(string notes)
    {
        using var folder = new PlantedContent(typeof(MoonCollectRhythmChart).Assembly);
        folder.With(
            "festival/charts/odd.json",
            $$"""
            {
              "song": "silence", "beatTimes": [{{string.Join(
                ", ",
                Enumerable.Range(0, 20).Select(beat => beat * 0.5)
            )}}],
              "notes": [
                {{notes}}
              ]
            }
            """
        );
        // Exactly one mistake is accepted, so the rest of the planted chart has to be valid and
        // one fault must not be reported twice.
        return Assert.Single(folder.Reader().Names(name => Songs.Chart().song).Read().Mistakes);
    }
}

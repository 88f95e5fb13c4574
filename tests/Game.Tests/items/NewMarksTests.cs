/*
 * Checks that marks skip empty and repeated ids, can also stand for something unnamed, and are
 * gone after Clear.
 */
using Xunit;

public sealed class NewMarksTests
{
    [Theory]
    [InlineData(null, false, "", false)]
    [InlineData(null, true, "", true)]
    [InlineData("sword,,sword,ring", false, "sword ring", true)]
    public void What_came_is_new_until_the_player_has_looked(string? ids, bool alsoUnnamed, string named, bool hasAny)
    {
        var marks = new NewMarks();
        marks.Mark(ids?.Split(','), alsoUnnamed);
        Assert.Equal((named, hasAny), (string.Join(' ', marks.Ids), marks.HasAny));
        marks.Clear();
        Assert.Equal((0, false), (marks.Ids.Count, marks.HasAny));
    }
}

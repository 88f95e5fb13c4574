/*
 * Checks that mistakes in the records of blessings are found when content is read. Each test
 * plants small JSON files in a folder, reads them together with the game's types and looks at the
 * list of mistakes. Relic and GlimmerBuff exist only here: they let a buff be read on its own,
 * without a whole blessing around it.
 */
using Xunit;

public sealed class BlessBuffTests
{
    /// <summary>
    /// Four grades need four values and four attacks, though an empty list of values is accepted.
    /// The only condition is Power, so attacks under Scale have none to belong to. In the last row
    /// the numbers fit, but the attack is marked as a normal one.
    /// </summary>
    [Theory]
    [InlineData("1, 2", "Power", 4, "expected 4 values for Power")]
    [InlineData("", "Power", 3, "expected 4 attacks for Power")]
    [InlineData("", "Scale", 4, "Scale picks an attack, but has no condition")]
    [InlineData("1, 2, 3, 4", "Power", 4, null)]
    [InlineData("", "Power", 4, "spark is an attack of a blessing", true)]
    public void It_needs_something_for_each_grade(
        string values,
        string tag,
        int attacks,
        string? mistake,
        bool isNormal = false
    )
    {
        string sparks = string.Join(", ", Enumerable.Repeat("\"spark\"", attacks));
        using var folder = new PlantedContent(typeof(Bless).Assembly);
        Content content = folder
            .With(
                "attacks/spark.json",
                $$"""{ "damageRate": 1, "isNormalAttack": {{(isNormal ? "true" : "false")}} }"""
            )
            .With(
                "relics/spark.json",
                $$"""
                { "buff": { "kind": "GlimmerBuff",
                  "possibleConditions": [{ "possibleTag": "Power", "valuesByGrade": [{{values}}] }],
                  "sparks": { "tag": "{{tag}}", "attacks": [{{sparks}}] } } }
                """
            )
            .Read();
        if (mistake is null)
            Assert.Empty(content.Mistakes);
        else
            Assert.Contains(mistake, $"{Assert.Single(content.Mistakes.Distinct())}");
    }

    [Fact]
    public void A_shuriken_needs_an_attack_that_flies_like_one()
    {
        using var folder = new PlantedContent(typeof(Bless).Assembly);
        // Names and the number of attacks are right, so what remains to complain about is that
        // this attack lacks the module that makes it fly.
        Content content = folder
            .With("attacks/spark.json", """{ "damageRate": 1 }""")
            .With(
                "relics/star.json",
                """
                { "buff": { "kind": "ShurikenBuff", "possibleConditions": [{ "possibleTag": "Power" }],
                  "attacks": { "tag": "Power", "attacks": ["spark", "spark", "spark", "spark"] } } }
                """
            )
            .Read();
        Assert.Contains(nameof(ShurikenBehaviorModule), $"{Assert.Single(content.Mistakes.Distinct())}");
    }

    /// <summary>
    /// One number for each grade. A single 0, even at the lowest grade, must make the record wrong,
    /// while equal neighbours are fine.
    /// </summary>
    [Theory]
    [InlineData("1, 1, 2, 2", true)]
    [InlineData("0, 1, 2, 2", false)]
    public void A_bracelet_needs_a_phantom_at_each_grade(string phantoms, bool isRight)
    {
        using var folder = new PlantedContent(typeof(Bless).Assembly);
        Content content = folder
            .With("attacks/spark.json", """{ "damageRate": 1 }""")
            .With(
                "relics/bracelet.json",
                $$"""
                { "buff": { "kind": "IllusionBraceletBuff", "attackData": "spark",
                  "possibleConditions": [{ "possibleTag": "Scale", "valuesByGrade": [{{phantoms}}] }] } }
                """
            )
            .Read();
        Assert.Equal(isRight, content.Mistakes.Count == 0);
    }

    /// <summary>
    /// Gives the planted files in relics a type to be read into.
    /// </summary>
    [Folder("relics")]
    public sealed class Relic : ContentRecord
    {
        public required BlessBuff buff;
    }

    /// <summary>
    /// The "kind" in the JSON names this class, and its field brings in the check of attacks
    /// against grades and conditions.
    /// </summary>
    public sealed class GlimmerBuff : BlessBuff
    {
        public required AttacksByGrade sparks;
    }
}

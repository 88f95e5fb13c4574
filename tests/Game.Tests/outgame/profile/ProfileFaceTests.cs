/*
 * Checks that profile heads and frames have pictures and that an avatar id leads to the right
 * portrait. One test collects sprite names from the content and from the offered heroes, then
 * looks up both sizes in the picture book; the other gives ids straight to the resolver. Both
 * start a driver first, since the lookups read the running game.
 */
using Engine;
using Xunit;

public sealed class ProfileFaceTests
{
    [Fact]
    public void Each_head_and_frame_that_can_be_worn_is_drawn_small_and_large()
    {
        using var driver = GameDriver.Start("dim");
        PictureBook pictures = Game.Of<PictureBook>();
        List<string> small =
        [
            .. driver
                .Content.All<ProfileFrameEntry>()
                .SelectMany(static frame => (string[])[frame.sprite.Name, frame.sprite.Name + "-front"]),
        ];
        Assert.Equal(["frames/wood", "frames/wood-front", "frames/premium"], small[..3]);
        foreach (PlayerType hero in ProfileAvatars.Offered)
            // The scene has all heroes.
            for (int look = 0; look < DataManager.Instance.PlayerDB.GetPlayerByType(hero).GetSkinCount(); look++)
                small.Add(UserProfileImageView.ResolveAvatarSprite(ProfileAvatars.IdOf(hero, look)).Name);
        // The large name gets "/large" before its last slash: "frames/wood" becomes
        // "frames/large/wood". Comparing with an empty list makes a failure print the missing
        // names.
        Assert.Equal(
            [],
            small
                .SelectMany(static name => (string[])[name, name.Insert(name.LastIndexOf('/'), "/large")])
                .Where(name => !pictures.Find(name, out _))
        );
    }

    /// <summary>
    /// The hero may be given by exact name or by number. Look 0 and a negative look both give the
    /// plain portrait, while a missing look gives null.
    /// </summary>
    [Theory]
    [InlineData("character_Archer_1", "heroes/portraits/archer-skin-1")]
    [InlineData("character_2_0", "heroes/portraits/archer")]
    [InlineData("character_Archer_-3", "heroes/portraits/archer")]
    [InlineData("character_Archer", null)]
    [InlineData("character_Archer_", null)]
    [InlineData("character_13_0", null)]
    [InlineData("character_archer_0", null)]
    [InlineData("default", null)]
    [InlineData(null, null)]
    public void A_head_is_a_hero_and_his_look(string? id, string? picture)
    {
        using var driver = GameDriver.Start("dim");
        Assert.Equal(picture, UserProfileImageView.ResolveAvatarSprite(id)?.Name);
    }
}

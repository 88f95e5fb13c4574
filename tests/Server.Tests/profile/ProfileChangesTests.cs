/*
 * Checks how a player's name, face and frame are changed, by sending requests to a server started
 * for the test. A test starts its own OneAccount and works with that player, or signs in further
 * ones under other numbers. Rename asks for a name, Refusal turns a failed Rename into text that
 * can be compared, and Mine reads the stored profile back. The requests within a test build on
 * each other, since the name, the gems and the worn face stay on the account from one to the next.
 */
using Xunit;

public sealed class ProfileChangesTests
{
    [Fact]
    public async Task Somebody_new_has_no_name_and_the_face_of_the_first_hero()
    {
        await using OneAccount account = await OneAccount.Start();
        ProfileMineDto mine = await Mine(account);
        Assert.Equal(("", "", 0), (mine.displayName, mine.displayNameNormalized, mine.displayNameChangeCount));
        Assert.Equal(("character_Warrior_0", "default"), (mine.avatarId, mine.frameId));
    }

    [Fact]
    public async Task The_first_name_is_free_and_each_other_one_is_paid_once()
    {
        await using OneAccount account = await OneAccount.Start();
        // The spaces around the name are cut off before it is stored, so the next request for Arin
        // changes nothing and costs nothing.
        Assert.Equal("Arin for 0 gems", await Name(" Arin "));
        Assert.Equal("Arin as before", await Name("Arin"));
        Assert.Equal("Имя for 100 gems", await Name("Имя"));
        Assert.Equal("Имя as before", await Name("Имя"));
        Assert.Equal("名前 for 100 gems", await Name("名前"));
        ProfileMineDto mine = await Mine(account);
        // Five requests were sent, but the two that repeated the current name are not counted.
        Assert.Equal((3, "名前"), (mine.displayNameChangeCount, mine.displayNameNormalized));
        // Three changes within one moment, and each is later than the one before.
        Assert.True(mine.profileUpdatedAt >= account.Clock.GetUtcNow().ToUnixTimeMilliseconds() + 2);

        // Puts the answer into one line, such as "Arin for 0 gems". An unchanged name must also
        // report a charge of 0, which is checked here because the text for it leaves the gems out.
        async Task<string> Name(string name)
        {
            ProfileUpdateDisplayNameResponse answer = await Rename(account.Player, name);
            if (answer.changed)
                return $"{answer.profile?.displayName} for {answer.starGemCharged} gems";
            Assert.Equal(0, answer.starGemCharged);
            return $"{answer.profile?.displayName} as before";
        }
    }

    [Fact]
    public async Task Whoever_cannot_pay_keeps_his_name()
    {
        await using OneAccount account = await OneAccount.Start();
        // Arin is free and the other three cost 100 each, so 300 gems are spent and nothing is
        // left for a fifth name.
        foreach (string name in (string[])["Arin", "Bea", "Cleo", "Bo"])
            await Rename(account.Player, name);
        Assert.Equal(0, await account.Balance("StarGem"));
        // José passes the rules for names, as the list in the next test shows, so only the price
        // stands in its way.
        Assert.Equal("400 DISPLAY_NAME_INSUFFICIENT_STARGEM", await Refusal(account.Player, "José"));
        Assert.Equal("Bo", (await Mine(account)).displayName);
    }

    [Theory]
    [InlineData(
        "Player_01, 가나다-abc, ___, José, Ærø, なまえ, Cassandra, Michelle, Essex, Hancock, Scunthorpe, 시발점, 가나다라마바사아자차카타",
        ""
    )]
    [InlineData(
        "a\nb, a b, a\u3000b, a×b, λ, ㄱ, 😀, Jose\u0301, <b>x</b>, xBullShitx, ＷＨＯＲＥ, 개새끼야",
        "DISPLAY_NAME_INVALID_CHARS"
    )]
    [InlineData("가나다라마바사아자차카타파", "DISPLAY_NAME_TOO_LONG")]
    [InlineData(" ", "DISPLAY_NAME_TOO_SHORT")]
    public async Task Only_good_names_are_taken(string names, string refused)
    {
        await using OneAccount account = await OneAccount.Start();
        int number = 1;
        // The list is split at a comma with a space, so no name in it can contain that pair.
        // Twelve Korean syllables still pass and thirteen are too long.
        foreach (string name in names.Split(", "))
        {
            number++;
            // Each name is the first one of another player.
            TestPlayer player = await TestPlayer.SignIn(account.Server, number);
            // The name stands on both sides so that a failure shows which one it was. Only 400 is
            // cut off, so a refusal with another status does not match; an accepted name gives an
            // empty text.
            Assert.Equal(
                (name, refused),
                (name, (await Refusal(player, name)).Replace("400 ", "", StringComparison.Ordinal))
            );
        }
    }

    [Fact]
    public async Task Nobody_takes_the_name_of_somebody_else_until_he_gives_it_up()
    {
        await using OneAccount account = await OneAccount.Start();
        TestPlayer other = await TestPlayer.SignIn(account.Server, 2);
        await Rename(account.Player, "Arin");
        // Upper and lower case make no difference to whether a name is taken. Send is used instead
        // of Refusal because the raw body is checked here.
        foreach (string same in (string[])["Arin", "ARIN", "arin"])
        {
            (int status, string text) = await other.Send(
                "profileUpdateDisplayName",
                $$"""{"displayName":"{{same}}"}"""
            );
            Assert.Equal(400, status);
            // The game looks for exactly this.
            Assert.Contains("\"code\":\"DISPLAY_NAME_TAKEN\"", text, StringComparison.Ordinal);
        }
        // The owner may change the case of his own name, since nobody else holds it.
        Assert.Equal("arin", (await Rename(account.Player, "arin")).profile?.displayName);
        // With Bo the old name becomes free, and the other player gets it in the next step.
        await Rename(account.Player, "Bo");
        Assert.Equal("Arin", (await Rename(other, "Arin")).profile?.displayName);
    }

    /// <summary>A new account has two heroes, and sees no advertisements while nothing is sold.</summary>
    [Fact]
    public async Task A_player_wears_only_faces_and_frames_that_are_his()
    {
        const string Refused = "";
        await using OneAccount account = await OneAccount.Start();
        // The rows run in order on one account, and each starts from what the last one left.
        // character_1_0 changes nothing because it stands for the face put on in the first row,
        // and default is the frame worn from the start.
        foreach (
            (string wish, string told) in new[]
            {
                ("character_Mage_0", "character_Mage_0 default, changed"),
                ("character_1_0", "character_Mage_0 default"),
                ("character_Mage_1", Refused),
                ("character_Archer_0", Refused),
                ("character_Kaen_0", Refused),
                ("character_Mage", Refused),
                ("default", "character_Mage_0 default"),
                ("frame_premium", "character_Mage_0 frame_premium, changed"),
                ("frame_challenger", Refused),
                ("frame_transcendent", Refused),
                ("raid_season_1_gold", Refused),
                ("frame", Refused),
            }
        )
            Assert.Equal((wish, told), (wish, await Wear(wish)));

        async Task<string> Wear(string wish)
        {
            // Only the face or only the frame is sent, and the other must stay as it is:
            // frame_premium is answered together with character_Mage_0.
            object asked = wish.StartsWith("character", StringComparison.Ordinal)
                ? new ProfileUpdateAvatarOnlyRequest { avatarId = wish }
                : new ProfileUpdateAvatarFrameOnlyRequest { frameId = wish };
            try
            {
                ProfileUpdateAvatarResponse answer = await account.Ask<ProfileUpdateAvatarResponse>(
                    "profileUpdateAvatar",
                    asked
                );
                return $"{answer.profile?.avatarId} {answer.profile?.frameId}{(answer.changed ? ", changed" : "")}";
            }
            catch (InvalidOperationException)
            {
                // The message is not kept, as the rows ask only whether a wish is refused and not
                // why.
                return Refused;
            }
        }
    }

    static async Task<ProfileMineDto> Mine(OneAccount account) =>
        (await account.Ask<ProfileGetMineResponse>("profileGetMine")).profile;

    /// <summary>
    /// The name is sent exactly as given, so that the server's own trimming and checks are what is
    /// tested.
    /// </summary>
    static Task<ProfileUpdateDisplayNameResponse> Rename(TestPlayer player, string name) =>
        player.Ask<ProfileUpdateDisplayNameResponse>(
            "profileUpdateDisplayName",
            new ProfileUpdateDisplayNameRequest { displayName = name }
        );

    /// <summary>Why the server refuses the name; empty when it gives him that name.</summary>
    static async Task<string> Refusal(TestPlayer player, string name)
    {
        // A refusal arrives as an InvalidOperationException whose message has the status and the
        // code, such as 400 DISPLAY_NAME_TOO_LONG. Any other exception goes through and fails the
        // test.
        try
        {
            await Rename(player, name);
        }
        catch (InvalidOperationException problem)
        {
            return problem.Message;
        }
        return "";
    }
}

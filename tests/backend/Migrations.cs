using Microsoft.Data.Sqlite;

namespace Backend.Tests;

public class Migrations : Host
{
    void Alter(string sql)
    {
        Server.Dispose();
        using (var connection = new SqliteConnection($"Data Source={Database};Pooling=false"))
        {
            connection.Open();
            using var command = new SqliteCommand(sql, connection);
            command.ExecuteNonQuery();
        }
        Restart();
    }

    [Fact]
    public void A_step_that_a_database_lacks_is_run_whatever_has_run_after_it()
    {
        string id = Player().Id;
        Alter("DROP TABLE mail; DELETE FROM migration WHERE name LIKE 'mail %'");

        var player = Player();
        player.SendMail(5);
        Assert.Equal(id, player.Id);
        Assert.Single(player.Mailbox());
        Assert.Equal(Health.Sound, new DatabaseFile(Database).Copy.Examine().Health);
    }
}

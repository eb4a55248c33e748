using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The numbers by which designers tune the town. What the file leaves out has the value given here.</summary>
public partial class TownGlobalSetting : DesignAsset<TownGlobalSetting>
{
    static readonly TownGlobalSetting Defaults = new();

    public static new TownGlobalSetting Instance => DesignAsset<TownGlobalSetting>.Instance ?? Defaults;

    public TOWN town = new();
    public SERVICE service = new();
    public AIRPORT airport = new();
    public MARKET market = new();
    public HEART heart = new();
    public FRIEND friend = new();
    public FISHING_BOAT fishing_boat = new();
    public TRASH trash = new();
    public TIPGAME tip_game = new();
    public MISSION mission = new();
    public BUY_AMOUNT buy_amount = new();
    public TIME time = new();
    public PLAY_TIME_REWARD_TEST play_time_reward_test = new();
    public IGNORE_RECIPE_UNLOCK_ANIM ignore_recipe_unlock_anim = new();
    public PRODUCT product = new();
    public TESTER tester = new();
    public ShopCategoryLevelLimit shop_category_level_limit = new();
    public PURCHASE purchase = new();
    public MY_SHARD_SHOP my_shard_shop = new();
    public ETC etc = new();
    public BUILDING_DATA building_data = new();
    public ALCHMEY_DATA alchmey_data = new();
    public GUEST guest = new();
    public GAME_REWARD game_reward = new();
    public LIKE like = new();
    public CLAN clan = new();
    public CURVE curve = new();
    public POPULAR_RESORT_REWARD[] popular_resort_reward = [];
    public SPECIAL_BUILDING_STORAGE special_building_storage = new();
    public WORK_CENTER work_center = new();
    public LEVEL_UP_PACKAGE level_up_package = new();
    public HELIPORT heliport = new();
    public ALCHEMY alchemy = new();
    public RANDOMBOX randombox = new();
    public SHARD shard = new();
    public WHEELY_SHOP wheely_shop = new();
    public MINIGAME_SIDESCORLLING minigame_sidescorlling = new();
    public UPGRADABLE_BUILDING upgradable_building = new();
    public PHOTO_EVENT photo_event = new();
    public LINA_SHOP lina_shop = new();

    [Record]
    public class TOWN
    {
        public int nickname_change_cost = 200, edit_mode_rank = 4, build_continue_rank = 6, guest_script_count = 10;
        public int local_notification_min_time = 10, cash_per_vipcoin = 3;
        public float ui_auto_hide_time = 5, camera_tween_speed = 15, camera_tween_duration_max = 15;
        public string[] attributes = [];
    }

    [Record]
    public class SERVICE
    {
        public int kick_time = 20, guest_exit_after_completing_orders_from_rank = 5;
        public RECIPE_SLOT[] recipe_slot_counts = [];
        public float recipe_make_cash_const = 2;

        [Record]
        public class RECIPE_SLOT
        {
            public int rank, count;
        }
    }

    [Record]
    public class AIRPORT
    {
        public int reset_min = 3600, reset_max = 5400, auto_help_minute = 5, end_help_time = 1440;
        public float recipe_time_const = 1, reward_exp_coefficient = 1;
        public List<int> level_limit = [], slot_cost = [], bonus_reward_member_table = [], bonus_reward_normal_table = [];
    }

    [Record]
    public class MARKET
    {
        public int auto_sell_minute = 5, exchange_refresh_time = 180, private_exchange_refresh_time = 30, refresh_cash = 5;
        public int private_receive_cool_time = 1440, private_register_cancel_cool_time = 1440, private_capacity_start = 2;
        public int private_capacity_total = 4, private_capacity_extend_cash = 50, rich_refresh_time = 10;
        public float private_fee = 0.3f;
    }

    [Record]
    public class HEART
    {
        public int friend_count = 3, friend_heart_per_count = 1, airport_help_count = 10, update_interval_time = 30;
    }

    [Record]
    public class FRIEND
    {
        public int recommend_time = 360, min_recommend_time = 600, total_friend = 50, help_data_refresh_time = 10;
    }

    [Record]
    public class FISHING_BOAT
    {
        public BOAT_OPEN_DATA[] boat_open_datas = [];

        public int GetAvailableCount(int rank) => boat_open_datas.Count(boat => boat.rank <= rank);

        [Record]
        public class BOAT_OPEN_DATA
        {
            public int id, rank, cost;
            public KZMType cost_type = KZMType.Gold;
        }
    }

    [Record]
    public class TRASH
    {
        public int rank = 5, check_per_second = 60, count = 5;
    }

    [Record]
    public class TIPGAME
    {
        public List<int> currencies = [], materials = [], default_counts = [], default_percents = [], currency_counts = [], currency_percents = [];
        public List<float> rotation_time = [];
        public float multiple_rotation_time, rotate_power, multiple_rotate_power, multiple_close_time, ignore_three_time;
    }

    [Record]
    public class MISSION
    {
        public List<int> daily_mission_day = [];
        public List<float> daily_mission_multiple = [];
        public int daily_coin_roulette_use_value;
    }

    [Record]
    public class BUY_AMOUNT
    {
        public List<AMOUNT> amounts = [];

        [Record]
        public class AMOUNT
        {
            public List<int> list = [];
        }
    }

    /// <summary>Skipping a wait is priced by periods of so many minutes, within these limits.</summary>
    [Record]
    public class TIME
    {
        public int per_minute = 1, to_cach_min = 1, to_cach_max = 100;
    }

    [Record]
    public class PLAY_TIME_REWARD_TEST
    {
        public List<PlayTimeRewardData> list = [];
    }

    [Record]
    public class IGNORE_RECIPE_UNLOCK_ANIM
    {
        public List<int> list = [];
    }

    [Record]
    public class PRODUCT
    {
        public int interval_product_slot_cost, interval_complete_slot_cost;
    }

    [Record]
    public class TESTER
    {
        public bool skip_tutorial_popup = true, view_intro = true;
    }

    /// <summary>Parallel lists: a shop category such as "2_1", and the player level that opens it.</summary>
    [Record]
    public class ShopCategoryLevelLimit
    {
        public List<string> category = [];
        public List<int> limit = [];
    }

    [Record]
    public class PURCHASE
    {
        public int my_shop_max_refresh_count = 2, my_shop_refresh_base_cost = 50, my_shop_refresh_increase_cost = 50, month_subscribe_max_day = 30;
        public int gamepass_mail_life_day = 90;
        public PurchaseData shard_cave_service = new(), shard_cave_deco = new(), shard_service = new(), shard_deco = new();
    }

    [Record]
    public class MY_SHARD_SHOP
    {
        public int refresh_base_cost = 10, refresh_increase_cost = 5, refresh_increase_count_max = 4, purchase_max = 7, purchase_min = 3;
        public int adv_test_cool_time = 10, adv_cool_time = 120, test_change_interval = 15, build_change_interval = 6;
    }

    [Record]
    public class ETC
    {
        public int extend_build_add_multiply, service_limit_release_cash_interval, alchemy_shop_refresh_cost = 100, message_report_max_count = 5;
    }

    /// <summary>On which layer the buildings of some categories are drawn. The first item serves all that no item names.</summary>
    [Record]
    public class BUILDING_DATA
    {
        public List<ITEM> items = [];

        public int FindIndex(int main, int sub) => Math.Max(0, items.FindIndex(item => item.Contains(main, sub)));
        public ITEM Get(int index) => items[index];

        /// <summary>Categories and sub-categories are parallel lists.</summary>
        [Record]
        public class ITEM
        {
            public int[] main = [], sub = [];
            public int building_layer, building_flat_layer;

            public bool Contains(int main, int sub) => this.main.Zip(this.sub).Contains((main, sub));
        }
    }

    [Record]
    public class ALCHMEY_DATA
    {
        public List<ITEM> items = [];

        public int GetScore(int id) => items.Find(item => item.id == id)?.score ?? 0;

        [Record]
        public class ITEM
        {
            public int id, score;
        }
    }

    [Record]
    public class GUEST
    {
        public int advertisment_rank = 7, advertisment_guest_count = 1, advertisment_watch_count = 3, advertisment_cool_time = 10;
        public int advertisment_delay_time = 10800, advertisment_waste_time = 21600, script_count = 5, service_script_check_interval = 10;
        public float idle_script_rate = 10, complete_duration = 8;
        public Vector2 complete_range = new(1, 5);
        public float[] complete_rate = [];
    }

    [Record]
    public class GAME_REWARD
    {
        public List<ITEM> lina = [], cyndi = [], popo = [];

        [Record]
        public class ITEM
        {
            public int id, count;
        }
    }

    [Record]
    public class LIKE
    {
        public int like_cooltime_minute = 360, test_like_cooltime_minute = 5, like_send_total_count = 100;
    }

    [Record]
    public class CLAN
    {
        public int create_cost = 5000, min_level_limit = 16, search_refresh_time = 60, member_limit = 30, notice_cooltime = 12;
        public int rejoin_cooltime = 10, join_request_cooltime = 5, recipe_request_cooltime, assist_reward_value = 1, assist_reward_count = 3;
        public int limit_task_cost = 50, mission_give_up_cooltime = 60, task_give_up_cooltime = 60, deactivate_slot_unlock_cost = 20;
        public int box_storage_start_count = 8, box_storage_max_count = 40, box_storage_cost = 50, box_storage_cost_gap = 10;
        public int box_storage_max_cost = 100, temp_box_check_delete_time = 10, league_item_count = 4, buff_item_count = 2, common_item_count = 4;
        public int remake_tip = 20, change_name_cost = 300, notice_string_limit = 80;
        public List<TASK_COUNT> task_counts = [];
        public List<PURPOSE> purpose = [];
        public string task_mission_backup_count_key = "TASK_MISSION_BACKUP_COUNT_KEY";
        public PROMOTION promotion = new();

        [Record]
        public class PURPOSE
        {
            public int id, max;
            public List<float> step_values = [];
        }

        [Record]
        public class TASK_COUNT
        {
            public int tier, count, interval_minute;
        }

        [Record]
        public class PROMOTION
        {
            public int duration = 1440, duration_test = 1, price = 3000, max_input_length = 60;
            public KZMType currency = KZMType.Gold;
        }
    }

    [Record]
    public class CURVE
    {
        public Curve zigzag = Curve.Line;
    }

    [Record]
    public class POPULAR_RESORT_REWARD
    {
        public int id, max;
        public List<REWARD> rewards = [];

        [Record]
        public class REWARD
        {
            public float value;
            public List<ITEM> list = [];
        }

        [Record]
        public class ITEM
        {
            public int id, count;
        }
    }

    [Record]
    public class SPECIAL_BUILDING_STORAGE
    {
        public List<string> propertie_ids = [];
        public int tab_max_count, slot_max_count;
        public List<int> tab_buy_cost = [], slot_buy_cost = [];
        public string normal_propertie_id = "";
    }

    [Record]
    public class WORK_CENTER
    {
        public int open_level = 30, default_slot_count = 1, max_slot_count = 20, slot_buy_cost = 50, slot_buy_cost_per_slot = 50;
    }

    [Record]
    public class LEVEL_UP_PACKAGE
    {
        public List<ITEM> list = [];

        [Record]
        public class ITEM
        {
            public KZMEvent @event;
            public int min, max, start_package_index, end_package_index;
        }
    }

    [Record]
    public class HELIPORT
    {
        public int vip_leaving_seconds;
        public List<ITEM> vip_leaving_view_datas = [];

        [Record]
        public class ITEM
        {
            public int count, value;
            public List<string> scripts = [];
        }
    }

    [Record]
    public class ALCHEMY
    {
        public List<ITEM> ingots = [];

        [Record]
        public class ITEM
        {
            public int id;
            public float value;
        }
    }

    [Record]
    public class RANDOMBOX
    {
        public int gold_box_warning_message_index = 6;
    }

    [Record]
    public class SHARD
    {
        public string pot_shard_lock_save_key = "";
        public int pot_max_count, pot_special_reward_point, event_shard_point, normal_shard_point, mileage_reward_count, pot_mileage_reward_count;
        public float pot_mileage_ratio;
    }

    [Record]
    public class WHEELY_SHOP
    {
        public int event_building_count;
    }

    [Record]
    public class MINIGAME_SIDESCORLLING
    {
        public float default_oxygen = 30, oxygen_per_sec = 1, oxygen_consum_reject_time = 3, intro_move_speed = 5, move_horizontal_speed = 5;
        public float rotate_speed = 5, ignore_hit_time = 1, camera_offset = 4.5f, default_fight_time = 1;
        public FloatRange height_range = new(-5, 2.7f), move_vertical_speed = new(-5, 3), rotate_range = new(-15, 15);
        public List<MiniGame.SideScrolling.ObjectInfo> objects = [];
    }

    [Record]
    public class UPGRADABLE_BUILDING
    {
        public List<int> infinite_counts = [];
    }

    [Record]
    public class PHOTO_EVENT
    {
        public float min_score_for_join = 3000, min_score_for_photo = 1000;
        public int photo_register_interval = 1440, photo_change_interval = 1440, download_begine_count = 10;
        public CostData event_join_reward = new(KZMType.BlueStone, 50), like_reward = new(KZMType.BlueStone, 20);
    }

    [Record]
    public class LINA_SHOP
    {
        public KZMType cost_type = KZMType.Gold;
        public int base_cost = 5000, cost_increase = 2;
    }
}
